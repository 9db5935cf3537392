/** The folder that takes a deleted one's place: the next, or else the one before. */
export function neighbourOf<Folder extends { id: number }>(folders: readonly Folder[], id: number): Folder | undefined {
  const index = folders.findIndex((folder) => folder.id === id)
  return folders[index + 1] ?? folders[index - 1]
}
