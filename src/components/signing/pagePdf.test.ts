// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { pageOffsets } from './pagePdf'

test.each([
  [40, [0]],
  [297, [0]],
  [297.1, [0, -297]],
  [700, [0, -297, -594]],
])('a picture of %s mm starts at %j', (height, offsets) => expect(pageOffsets(height)).toEqual(offsets))
