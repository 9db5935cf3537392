/** More blanks than an indentation has would push what follows out of sight. */
const longGap = / {21,}/g
/** So would this many lines without text. */
const manyLines = 5
/** Each run of blanks is looked at once, or a long one would take minutes. */
const blanks = /[ \n]+/g
/** Controls, directions, fillers, blanks other than the usual one: whatever leaves no ink, or none that is known. */
const withoutInk =
  /(?!\n)(?:[\p{C}\p{Zl}\p{Zp}\p{Default_Ignorable_Code_Point}\u2800\ufffc\u{13441}\u{13442}\u{16fe4}\u{1d159}]|(?! )\p{Zs})/gu

function shortenLines(run: string) {
  const lines = run.split('\n').length - 1
  return lines < manyLines ? run : `⏎×${lines}${run.slice(run.lastIndexOf('\n') + 1)}`
}

/** For what a person is asked to allow: nothing in the text hides, or moves its end out of sight. */
export const visibleText = (text: string) =>
  text
    .replace(withoutInk, (character) => (character === '\t' ? '⇥' : `\\u{${character.codePointAt(0)!.toString(16)}}`))
    .replace(blanks, shortenLines)
    .replace(longGap, ({ length }) => `␣×${length}`)
