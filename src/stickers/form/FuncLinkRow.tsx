import { linkIn } from '../stickerFunctions';
import type { FuncRowProps } from './FuncFormItem';
import { FuncMultiInputRow } from './FuncMultiInputRow';

/** A link: of a pasted text only this stays. */
export const FuncLinkRow = (props: FuncRowProps<string>) => (
  <FuncMultiInputRow {...props} inputCorrect={linkIn} />
);
