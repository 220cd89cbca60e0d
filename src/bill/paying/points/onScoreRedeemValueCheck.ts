import { countText } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';

interface CheckedValue {
  /** The value may be taken as it is. */
  status: boolean;
  errMsg?: string;
  /** What the field should show now. */
  value: string;
}

/** Checks points or money that the user wants to redeem; `strict` when the value is to be used. */
export function onScoreRedeemValueCheck(
  input: string,
  max: number,
  step: number,
  kind: string,
  strict = false,
): CheckedValue {
  if (!strict && !input) return { status: true, value: '0' };
  if (!/^\d+$/.test(input)) {
    return { status: false, errMsg: t('inputThanZeroIntValue'), value: input };
  }
  const number = Number(input);
  if (number > max) {
    const errMsg = t('enter_value_less_than_num', { num: countText(max) });
    return { status: !strict, errMsg, value: String(max) };
  }
  if (number === max || number % step === 0) return { status: true, value: String(number) };
  const key = kind === 'score' ? 'enter_points_multiple_of_num' : 'enter_amount_multiple_of_num';
  return { status: false, errMsg: t(key, { num: step }), value: String(number) };
}
