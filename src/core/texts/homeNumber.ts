import { Validators } from './Validators';

/** No country's code begins as another one's does. */
export const COUNTRY = /^\+(1|7|2[07]|3[0-469]|4[013-9]|5[1-8]|6[0-6]|8[1246]|9[0-58]|\d{3})/;

/** Whether somebody typed China's code before a mobile number, which goes without it elsewhere. */
export const hasChinasCode = (typed: string) =>
  /^\+?0*860?1\d{10}$/.test(typed.normalize('NFKC').replace(/[^+\d]/g, ''));

/** What a number has in common with itself as people at home dial it, or people abroad. */
export const homeNumber = (number: string) =>
  number.replace(COUNTRY, '').replace(/^0(?=\d{9,10}$)|^8(?=\d{10}$)/, '');

/** The same of a number in a file, where some from abroad have lost their "+". */
export const storedHomeNumber = (stored: unknown) =>
  homeNumber(Validators.getRealPhone(String(stored ?? '')).replace(/^(?=[1-9]\d{11})/, '+'));
