/** What the page of a customer or supplier is opened for. */
export const DwxxSubType = {
  detail: 'detail',
  edit: 'edit',
  add: 'add',
} as const;

export type DwxxSubType = (typeof DwxxSubType)[keyof typeof DwxxSubType];
