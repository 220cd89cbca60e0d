/** Whether animations can run outside the JavaScript thread. */
export const animatesNatively = true;
