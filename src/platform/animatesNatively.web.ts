/**
 * In a browser animations run on the JavaScript thread itself.
 */
export const animatesNatively = false;
