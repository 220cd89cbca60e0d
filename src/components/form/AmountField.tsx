import { type Ref, useEffect, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, type TextInput, type TextStyle } from 'react-native';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { stores } from '../../core/stores';
import { shortFigure } from '../../core/texts/figureText';
import { amountInField } from '../../core/texts/moneyText';
import { Toast } from '../popup/Toast';
import { ScreenScale } from '../theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { editingWith, entries } from './endEditing';
import { KeyboardToolsBarStore } from './KeyboardToolsBarStore';
import { NumberInput } from './NumberInput';
import { plainField } from './plainField';

interface Props {
  title: string;
  value: number | string;
  placeholder?: string;
  editable?: boolean;
  autoFocus?: boolean;
  style?: StyleProp<TextStyle>;
  canBeNegative?: boolean;
  /** Follows every key, so that what is left to pay does too; `former` stood there before somebody typed. */
  onChange: (amount: number, former: number) => void;
  /** Says why so much isn't possible, whatever `onChange` makes of it. */
  check?: (amount: number) => string | undefined;
  /** The amount is typed; told only when it has changed. */
  onEnd?: () => void;
  ref?: Ref<TextInput>;
}

/** An amount of money to type over. */
export function AmountField(props: Props) {
  const { title, value, placeholder, editable = true, canBeNegative = true, style } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [typed, setTyped] = useState<string>();
  const shown = typed ?? (Number(value) ? amountInField(value) : '');
  const entry = useRef(0);
  /** What stood there before somebody typed: a field that is only tapped has nothing to tell. */
  const former = useRef<Props['value']>(undefined);
  const latest = useRef(props);
  latest.current = props;
  const withdraw = useRef<() => void>(undefined);
  useEffect(() => () => withdraw.current?.(), []);

  function begin() {
    if (withdraw.current) return;
    withdraw.current = editingWith(end);
    showOnToolbar(shown);
  }

  function showOnToolbar(text: string) {
    KeyboardToolsBarStore.shared().showField({ title, value: shortFigure(text), placeholder });
  }

  function tellRefusal() {
    const refusal = latest.current.check?.(entry.current);
    if (refusal) Toast.show(refusal);
    return refusal;
  }

  function change(text: string) {
    former.current ??= value;
    setTyped(text);
    showOnToolbar(text);
    entry.current = Number(text);
    tellRefusal();
    const amount = NumberUtl.toFixed(entry.current, stores.commonStore.priceScale);
    props.onChange(amount, Number(former.current));
  }

  function end() {
    // A save has taken the amount over, and the field tells it once more without its last point.
    if (!withdraw.current && former.current === undefined) return;
    withdraw.current?.();
    withdraw.current = undefined;
    KeyboardToolsBarStore.shared().update('');
    if (former.current === undefined) return;
    if (tellRefusal()) entries.refusals += 1;
    const hasChanged = Number(former.current) !== Number(latest.current.value);
    former.current = undefined;
    setTyped(undefined);
    if (hasChanged) latest.current.onEnd?.();
  }

  return (
    <NumberInput
      ref={props.ref}
      style={[styles.input, style, !shown && styles.empty]}
      accessibilityLabel={title}
      value={shown}
      placeholder={placeholder}
      placeholderTextColor={colors.qk_quaternaryInfoColor}
      selectionColor={colors.qk_primaryColor}
      keyboardType="decimal-pad"
      canBeNegative={canBeNegative}
      isAmount
      isMoney
      editable={editable}
      autoFocus={props.autoFocus}
      onFocus={begin}
      onBlur={end}
      onChangeText={change}
    />
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    input: {
      ...plainField,
      fontSize: ScreenScale.fontSize(20),
      fontWeight: '500',
      textAlign: 'right',
      color: colors.qk_primaryInfoColor,
    },
    empty: { fontSize: ScreenScale.fontSize(15), fontWeight: 'normal' },
  });
}
