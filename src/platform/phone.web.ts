/** A browser hands such a link to whatever can call, and stays where it is. */
export const phone = {
  call: (number: string): unknown => window.location.assign(`tel:${number}`),
  write: (number: string): unknown => window.location.assign(`sms:${number}`),
};
