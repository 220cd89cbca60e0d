/** Number, two letters for its kind before it: one bill is meant, whenever it was made. */
export const isBillNo = (text: string) => /^[a-z]{2}\d{8,}$/i.test(text);
