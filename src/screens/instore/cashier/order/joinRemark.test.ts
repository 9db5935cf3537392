import { expect, it } from 'vitest'
import { joinRemark } from './joinRemark'

it.each([
  ['花生过敏', '', '少辣', '花生过敏，少辣'],
  ['少辣，花生过敏', '少辣', '少辣，打包', '少辣，花生过敏，打包'],
  ['少辣，花生过敏', '少辣', '不辣', '不辣，花生过敏'],
  ['花生过敏', '少辣', '不辣', '不辣，花生过敏'],
  ['花生过敏', '少辣', '', '花生过敏'],
  ['不要葱，花生过敏', '不要葱', '不要葱姜', '不要葱姜，花生过敏'],
  ['少辣', '', '少辣', '少辣'],
  ['', '少辣', '少辣', ''],
])('"%s" in place of "%s", and "%s" typed here: "%s"', (latest, before, typed, joined) =>
  expect(joinRemark(latest, before, typed)).toBe(joined),
)
