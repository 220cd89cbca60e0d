import type { StickerFunction } from '../stickerFunctions';

/** How an item of a function's form is typed, chosen or shown. */
export const FuncFormFieldType = {
  Input: 0,
  MultiInput: 1,
  MultiText: 2,
  InfoText: 3,
  WechatQRCode: 4,
  Images: 5,
  ListSelector: 6,
  KeyWords: 7,
  Suggestions: 8,
} as const;
export type FuncFormFieldType = (typeof FuncFormFieldType)[keyof typeof FuncFormFieldType];

/** Where a function's form explains how it is done. */
export const TutorialShowMode = { None: 0, Header: 1, Footer: 2 } as const;
export type TutorialShowMode = (typeof TutorialShowMode)[keyof typeof TutorialShowMode];

export interface FuncFormItem<Value = unknown> {
  fieldType: FuncFormFieldType;
  title: string;
  placeholder?: string;
  value?: Value;
  required?: boolean;
  /** The most words that `KeyWords` hold. */
  maxCount?: number;
  /** The words are topics, which are shown with a "#". */
  isTopic?: boolean;
  /** What texts that are written for it are about. */
  func?: StickerFunction;
  /** The services one of which a link has to lead to. */
  limitedLinkHost?: string[];
}

export interface FuncRowProps<Value> {
  formItem: Omit<FuncFormItem<Value>, 'fieldType'>;
  onChange: (value: Value) => void;
}
