/** The lines of a signing key's description, each cut at its first tab, without the certificate's extensions. */
export function formatKeystoreText(text: string): { label: string; value?: string }[] {
  const end = text.search(/Extensions|扩展/)
  if (end < 0) return [{ label: text }]
  return text
    .slice(0, end)
    .split('\n')
    .map((line) => {
      const tab = line.indexOf('\t')
      return tab < 0 ? { label: line } : { label: line.slice(0, tab), value: line.slice(tab + 1) }
    })
}

const webAddress = /(https?:\/\/[-\w+&@#/%?=~|!:,.;]*[-\w+&@#/%=~|])/

/** A build log in pieces, of which the web addresses are links, unless they stand in quotes. */
export const formatBuildLog = (log = '') =>
  log
    .split(webAddress)
    .map((text, index, pieces) => ({ text, isLink: index % 2 > 0 && /[^"]$/.test(pieces[index - 1]!) }))
