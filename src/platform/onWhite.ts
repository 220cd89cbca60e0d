/** What shows through is white in a JPEG of this device anyway. */
export const onWhite = async (uri: string) => uri;
