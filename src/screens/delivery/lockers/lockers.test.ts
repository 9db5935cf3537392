/*
 * Checks that a position text gives numbers only for two numeric coordinates, and undefined
 * instead of an exception for unusable texts.
 */
import { expect, it } from 'vitest'
import { lockerPosition } from './lockers'

it.each([
  ['[106.7,26.4]', { lng: 106.7, lat: 26.4 }],
  ['["106.7","26.4"]', { lng: 106.7, lat: 26.4 }],
  ['[106.7]', undefined],
  ['["",""]', undefined],
  ['{}', undefined],
  ['null', undefined],
  ['', undefined],
  [undefined, undefined],
])('the position %s', (text, position) => expect(lockerPosition(text)).toEqual(position))
