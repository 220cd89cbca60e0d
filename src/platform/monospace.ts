/** The font whose letters are all equally wide. */
export const MONO = 'monospace';
