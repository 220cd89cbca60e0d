/** A browser hands such a link to whatever can call, and stays where it is. */
export const phone = {
  call: async (number: string): Promise<unknown> => window.location.assign(`tel:${number}`),
  write: async (number: string): Promise<unknown> => window.location.assign(`sms:${number}`),
};
