/**
 * Five answers to a permission request; a misspelt one won't compile.
 */
export type PermissionAnswer = 'granted' | 'denied' | 'blocked' | 'unavailable' | 'limited';
