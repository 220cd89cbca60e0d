/** How many letters the name of a customer label may have. */
export const labelNameLimit = 10;
