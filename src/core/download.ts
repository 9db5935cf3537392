/** Saves generated data as a download. */
export function saveFile(content: Blob, name: string): void {
  const address = URL.createObjectURL(content)
  const link = document.createElement('a')
  link.href = address
  link.download = name.replace(/[/\\]/g, '_')
  link.click()
  // The browser reads the data after the click has been handled.
  setTimeout(() => URL.revokeObjectURL(address), 60_000)
}
