/** The browser copies along how a text looks. What comes from the console would show its present theme to every reader. */
export function dropTheme(html: string): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  const styled = [...body.querySelectorAll<HTMLElement>('[style]')]
  if (styled[0]?.style.fontFamily !== getComputedStyle(document.body).fontFamily) return html
  for (const element of styled) element.removeAttribute('style')
  return body.innerHTML
}
