/** What a device gets in place of the shop's security code, when the server compares it itself. */
export const HIDDEN_CODE = '***';
