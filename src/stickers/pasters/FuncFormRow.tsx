import type { ComponentType } from 'react';
import { FuncCouponsRow } from '../form/FuncCouponsRow';
import { FuncFormFieldType, type FuncFormItem } from '../form/FuncFormItem';
import { FuncInputRow } from '../form/FuncInputRow';
import { FuncKeywordsRow } from '../form/FuncKeywordsRow';
import { FuncLinkRow } from '../form/FuncLinkRow';
import { FuncMultiInputRow } from '../form/FuncMultiInputRow';
import { FuncCodeRow, FuncImagesRow } from '../form/FuncPictureRows';
import { FuncSuggestionsRow } from '../form/FuncSuggestionsRow';
import { FuncInfoTextRow, FuncMultiTextRow } from '../form/FuncTextRows';

interface Props {
  formItem: FuncFormItem;
  onChange: (value: unknown) => void;
}

/** Each kind of item has a value of its own type. */
const ROWS = {
  [FuncFormFieldType.Input]: FuncInputRow,
  [FuncFormFieldType.MultiInput]: FuncMultiInputRow,
  [FuncFormFieldType.MultiText]: FuncMultiTextRow,
  [FuncFormFieldType.InfoText]: FuncInfoTextRow,
  [FuncFormFieldType.WechatQRCode]: FuncCodeRow,
  [FuncFormFieldType.Images]: FuncImagesRow,
  [FuncFormFieldType.ListSelector]: FuncCouponsRow,
  [FuncFormFieldType.KeyWords]: FuncKeywordsRow,
  [FuncFormFieldType.Suggestions]: FuncSuggestionsRow,
} as unknown as Record<FuncFormFieldType, ComponentType<Props>>;

const LinkRow = FuncLinkRow as unknown as ComponentType<Props>;

/** The row with which an item of a function's form is set up. */
export function FuncFormRow(props: Props) {
  const { fieldType, limitedLinkHost } = props.formItem;
  const Row = limitedLinkHost ? LinkRow : ROWS[fieldType];
  return <Row {...props} />;
}
