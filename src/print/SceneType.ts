/** What a printer is set up for. */
export const SceneType = { bill: 1, barcode: 2, box: 4, express: 8 } as const;

export type SceneType = (typeof SceneType)[keyof typeof SceneType];
