import { pastedLink } from '../stickerFunctions';
import type { FuncRowProps } from './FuncFormItem';
import { FuncMultiInputRow } from './FuncMultiInputRow';

/** A link: of a pasted text only this stays. */
export function FuncLinkRow(props: FuncRowProps<string>) {
  const { value = '' } = props.formItem;
  const inputCorrect = (text: string, hosts?: string[]) => pastedLink(text, value, hosts);
  return <FuncMultiInputRow {...props} inputCorrect={inputCorrect} />;
}
