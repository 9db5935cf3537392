const addresses = /\b(?:src|href)="([^"]*)"/g

/** What a text says and shows. A back end may store its markup in another form than it was sent. */
export const withoutMarkup = (html: string) =>
  html
    .replace(/<[^>]*>/g, (tag) => [...tag.matchAll(addresses)].map(([, address]) => address).join())
    .replace(/\s|&nbsp;/g, '')

export const isRichText = (value: unknown): value is string => typeof value === 'string' && /^\s*<\w/.test(value)

export const isSameRichText = (one: unknown, other: unknown) =>
  isRichText(one) && isRichText(other) && withoutMarkup(one) === withoutMarkup(other)

/** Whether they differ in white space alone, which a back end may tidy at any save. */
export const isSameMarkup = (one: unknown, other: unknown) =>
  one === other || (isRichText(one) && isRichText(other) && one.replace(/\s+/g, '') === other.replace(/\s+/g, ''))
