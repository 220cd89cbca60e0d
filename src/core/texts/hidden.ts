/** Stands for what somebody may not see. It is for eyes only and never reaches a sum or a form. */
export const HIDDEN = '***';
