/** The path of a picked picture, which is passed on unchanged. */
export async function compressPhoto(file: { path: string }): Promise<string> {
  return file.path
}
