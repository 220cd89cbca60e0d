export const MONO = 'Menlo';
