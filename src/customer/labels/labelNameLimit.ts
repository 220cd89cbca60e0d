import { nameLimit } from '../../core/texts/nameLimit';

/** How many letters the name of a customer label may have. */
export const labelNameLimit = (name: string) => nameLimit(name, 10);
