/** A browser doesn't tell whether anything took such a link, so no application counts as installed. */
export const openExternalLink = (_address: string): Promise<unknown> =>
  Promise.reject(new Error('No application takes this link'));
