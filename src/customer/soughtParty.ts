import { Validators } from '../core/texts/Validators';
import { savedNumber } from './savedNumber';

/** Whoever was searched for in vain can be a new one: his name or number needn't be typed again. */
export function soughtParty(typed = ''): { name?: string; phone?: string } {
  const text = typed.trim();
  const phone = savedNumber(text);
  if (Validators.isAnyPhone(phone)) return { phone };
  // Fewer digits are the end of a number.
  return /\p{L}/u.test(text) ? { name: text } : {};
}
