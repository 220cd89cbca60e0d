/** Applications that things are shared with load pictures themselves. */
export const downloadShareImage = async (_address: string) => '';
