import { discountFrom } from '../../core/numbers/discount';
import { discountText } from '../../core/texts/discountText';
import { listed } from '../../core/texts/punctuation';
import { belowNothing, otherWayRound } from '../../core/texts/writtenDiscount';
import { discountWriting } from '../form/discountWriting';
import { isDiscountMeant } from '../form/isDiscountMeant';
import { PromptInputDialog } from './PromptInputDialog';

interface Question {
  title: string;
  hint?: string;
  /** The percentage of the price that is paid now. The handlers get the new one. */
  paid: number | string;
  isInTenths?: boolean;
  findFault: (paid: string, written: string) => string | undefined;
  /** False keeps the question open. */
  onConfirm: (paid: string) => unknown;
}

/** Asks for a discount above everything. */
export function askDiscount({ title, hint, paid, isInTenths, findFault, onConfirm }: Question) {
  const writing = discountWriting(isInTenths);
  const defaultText = writing.write(paid);
  // Who only confirms what stands there has typed nothing.
  const read = (text: string) => (text === defaultText ? String(paid) : writing.read(text));
  PromptInputDialog.show({
    title,
    hint,
    defaultText,
    keyboardType: 'numeric',
    noDismissWhenCheckFail: true,
    note(text) {
      const paidNow = read(text);
      const said = text && discountText(discountFrom('percent', paidNow));
      return listed([said, otherWayRound(paidNow)].filter(Boolean), '，');
    },
    findFault: (text) => belowNothing(read(text)) ?? findFault(read(text), text),
    onConfirm: async (text) => (await isDiscountMeant(read(text), paid)) && onConfirm(read(text)),
  });
}
