/** From where goods are put into stock. */
export const StorageType = {
  SCAN: 'scan',
  AI: 'ai',
  UPSTREAM: 'upstream',
} as const;

export type StorageType = (typeof StorageType)[keyof typeof StorageType];

/** Properties of a style that goods put into stock take over from the editor. */
export const extraPropsKeys = [
  ...['classId', 'brandId', 'season', 'unit', 'styleId', 'gradeId', 'safetyCatId', 'inspecterId'],
  ...['originId', 'execStdId', 'liningId'],
];
export const spuProps = ['inmaterial', 'ingredients'];
