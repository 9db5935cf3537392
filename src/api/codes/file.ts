/** `types` of a file in the library, and of its folders. */
export const FileType = { video: 1, picture: 2, audio: 3, other: 4 } as const
export type FileType = (typeof FileType)[keyof typeof FileType]
