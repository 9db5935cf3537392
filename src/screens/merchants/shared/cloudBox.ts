/** Whether a cloud device of this model is a cloud box, which can read payment codes. */
export const isCloudBox = (code: number) => code >= 108 && code <= 112
