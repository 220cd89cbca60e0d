import { Validators } from '../core/texts/Validators';

/** People of any country work in shops. */
export const isStaffPhone = (text: string) => Validators.isAnyPhone(Validators.getRealPhone(text));
