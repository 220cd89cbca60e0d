import { type Ref, useLayoutEffect, useRef, useState } from 'react';
import { TextInput, type TextInputProps } from 'react-native';
import { MOST_AMOUNT } from '../../core/numbers/mostAmount';
import { stores } from '../../core/stores';
import { marksHere, shortFigure } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { focusedInput } from '../../platform/focusedInput';
import { numberEntry } from '../../platform/numberEntry';
import { amountKeyboard } from '../../platform/numberKeyboard';
import { Toast } from '../popup/Toast';
import { entries, refuseBegunNumber } from './endEditing';
import { type TypedKind, typedHere } from './typedHere';
import { narrow } from './typedNumber';

export interface NumberInputProps
  extends Omit<TextInputProps, 'onFocus' | 'onChangeText'>,
    TypedKind {
  value: string;
  /** Gets a number, which may end with its point, or nothing when the field is emptied. */
  onChangeText: (number: string) => void;
  onFocus?: () => void;
  /** It counts money, points or pieces, and no shop has endless ones. */
  isAmount?: boolean;
  /** It is money, or what money is multiplied by: 8% of it is never 8. */
  isMoney?: boolean;
  /** How many signs the number may have. */
  maxLength?: number;
  /** The next key replaces all of it. By default so from the focus until somebody types. */
  isNew?: boolean;
  ref?: Ref<TextInput>;
}

/** Which part of a text was replaced, and by how many letters. */
function replaced(before: string, after: string) {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start += 1;
  let left = 0;
  while (left < shorter - start && before.at(-left - 1) === after.at(-left - 1)) left += 1;
  return { start, end: before.length - left, letters: after.length - left - start };
}

/** What is left of a number's text: marks between thousands go, too, lest 125 of 1,250 be 1,25. */
function leftOf(shown: string, value: string, start: number, end: number) {
  // In Spain 12.500 is more than a thousand, but who has a point before cents goes back to 12.50.
  const { priceScale } = stores.commonStore;
  const mayHaveCents = priceScale > 0 && shown.split(marksHere().decimal).length === 2;
  const isWhole = !mayHaveCents && shown.replace(/\D/g, '') === value.replace('-', '');
  const decimalAt = isWhole ? -1 : shown.search(/[.,][^.,]*$/);
  const keep = (from: number, to?: number) =>
    shown.slice(from, to).replace(/[.,]/g, (mark, at) => (from + at === decimalAt ? mark : ''));
  return [keep(0, start), keep(end)];
}

const signsOf = (text: string) => text.normalize('NFKC').replace(/\s/g, '');

const THOUSANDS = /^-?[1-9]\d{0,2}([.,]\d{3})+$/;

const hasDigit = (text: string) => /\d/.test(text);

/** What somebody would have worked out. Without its signs it would be another number: 160*1.08, 8%. */
const CALCULATION = /^-?[\d.,]*\d[\d.,]*[*×/÷+%][\d.,*×/÷+%-]*$/;

/**
 * The text field of whatever takes a number; typing replaces the old one. A key that can't belong to a
 * number changes nothing: the next one meets the text, and what is selected of it, as they were.
 */
export function NumberInput(props: NumberInputProps) {
  const { value, keyboardType = 'numeric', maxLength = Number.POSITIVE_INFINITY } = props;
  const { returnKeyType = 'done' } = props;
  const {
    isWhole = keyboardType === 'number-pad',
    canBeNegative,
    isQuantity,
    unit,
    isAmount,
    isMoney,
    isNew,
    ...input
  } = props;
  /** As long as the field has the number of it. A comma may turn out to stand between thousands. */
  const [typed, setTyped] = useState<{ text: string; number: string }>();
  const hasFocus = useRef(false);
  const hasTyped = useRef(false);
  /** What stood there before somebody typed. */
  const former = useRef(value);
  // The next key replaces what came meanwhile as well.
  useLayoutEffect(() => {
    const isReplaced = hasFocus.current && (isNew ?? !hasTyped.current);
    if (isReplaced && value) focusedInput.select(0, value.length);
  }, [value, isNew]);
  const isTyped = typed?.number === value;
  const shown = isTyped ? typed.text : shortFigure(value);
  const plain = isTyped ? signsOf(typed.text) : '';
  const isBegun = plain !== '' && (!hasDigit(plain) || isToWorkOut(plain));
  useLayoutEffect(() => {
    if (!isBegun) return undefined;
    entries.begun += 1;
    return () => {
      entries.begun -= 1;
    };
  }, [isBegun]);

  function isToWorkOut(signs: string) {
    return CALCULATION.test(signs) && (isMoney || !signs.includes('%'));
  }

  function change(text: string) {
    if (!hasTyped.current) former.current = value;
    hasTyped.current = true;
    const kind = { isWhole, canBeNegative, isQuantity, unit };
    const { start, end, letters } = replaced(shown, text);
    if (letters <= 1 && isToWorkOut(signsOf(text))) {
      // Its first number alone is not what anybody means.
      setTyped({ text, number: former.current });
      if (value !== former.current) props.onChangeText(former.current);
      return;
    }
    const marked = narrow(shown);
    const [before, behind] = leftOf(marked, value, start, end);
    // With one more digit a thousand's mark stands nowhere: 12,500, not 1,2500.
    const isGrouped = THOUSANDS.test(marked) && !value.includes('.');
    const added = letters === 1 && isGrouped && hasDigit(text[start]) ? text[start] : '';
    const entry = letters && !added ? text : before + added + behind;
    const number = typedHere(entry, kind);
    const isTooLarge = isAmount && letters > 0 && Math.abs(Number(number)) > MOST_AMOUNT;
    if (number === undefined || isTooLarge || (letters && number.length > maxLength)) {
      // Single keys may be a scanner's, which says itself what becomes of its code.
      if (letters > 1) Toast.show(t(isTooLarge ? 'amountTooLarge' : 'pleaseInputNumber'));
      focusedInput.select(start, end);
      return;
    }
    // The digits of "-" and "." are still to come.
    const isNumber = hasDigit(number) || !number;
    setTyped(letters <= 1 ? { text: entry, number: isNumber ? number : value } : undefined);
    const place = before.length + added.length;
    if (entry !== text) focusedInput.select(place, place);
    if (isNumber) props.onChangeText(number);
  }

  function begin() {
    hasFocus.current = true;
    hasTyped.current = false;
    props.onFocus?.();
  }

  function end() {
    hasFocus.current = false;
    setTyped(undefined);
    if (isBegun) {
      entries.refusals += 1;
      Toast.show(t('pleaseInputNumber'));
    } else if (value.endsWith('.')) {
      props.onChangeText(value.slice(0, -1));
    }
  }

  return (
    <TextInput
      {...input}
      value={shown}
      maxLength={undefined}
      keyboardType={keyboardType === 'numeric' ? amountKeyboard : keyboardType}
      // The number pad of an iPhone has such a key only where it is asked for.
      returnKeyType={returnKeyType}
      inputAccessoryViewButtonLabel={t(returnKeyType === 'next' ? 'nextStep' : 'done')}
      onChangeText={change}
      {...numberEntry(begin)}
      onSubmitEditing={
        props.onSubmitEditing && ((event) => refuseBegunNumber() || props.onSubmitEditing?.(event))
      }
      onBlur={(event) => {
        end();
        props.onBlur?.(event);
      }}
    />
  );
}
