import { useState } from 'react';
import { figureText } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { deductScore } from './deductScore';
import { getMoneyOrScoreValue } from './getMoneyOrScoreValue';
import { onScoreRedeemValueCheck } from './onScoreRedeemValueCheck';

/** How many points pay, typed in points or in the money that they are worth: as many as can, until somebody says less. */
export function useScoreRedeem(store: SaleEditorStore) {
  const { scorePayment } = store;
  const { perScore, perMoney } = scorePayment.getPerRuleDeductionNum();
  const { optimalDeductionRule: most, paid } = scorePayment;
  const shown = paid.money ? paid : most;
  const [score, setScore] = useState(String(shown.score));
  const [money, setMoney] = useState(String(shown.money));
  const [error, setError] = useState('');

  function typeScore(text: string) {
    const { value, errMsg } = onScoreRedeemValueCheck(text, most.score, perScore, 'score');
    setScore(text === '' ? '' : value);
    setMoney(getMoneyOrScoreValue({ newScore: value }, perMoney, perScore));
    setError(errMsg ?? '');
  }

  function typeMoney(text: string) {
    const { value, errMsg } = onScoreRedeemValueCheck(text, most.money, perMoney, 'money');
    setMoney(text === '' ? '' : value);
    setScore(getMoneyOrScoreValue({ newMoney: value }, perMoney, perScore));
    setError(errMsg ?? '');
  }

  function takeMost() {
    setScore(String(most.score));
    setMoney(String(most.money));
    setError('');
  }

  /** Lets the points pay; false when there are too many or too few of them. */
  function redeem() {
    const checked = onScoreRedeemValueCheck(score || '0', most.score, perScore, 'score', true);
    if (!checked.status) {
      setScore(checked.value);
      setError(checked.errMsg ?? '');
      return false;
    }
    // Points that don't fill a step would be lost for nothing.
    const paid = getMoneyOrScoreValue({ newScore: checked.value }, perMoney, perScore);
    const spent = getMoneyOrScoreValue({ newMoney: paid }, perMoney, perScore);
    deductScore(store, { money: Number(paid), score: Number(spent) });
    return true;
  }

  const fields = [
    { label: t('score'), most: figureText(most.score), value: score, change: typeScore },
    { label: t('deductedMoney'), most: moneyText(most.money), value: money, change: typeMoney },
  ];
  return { fields, error, takeMost, redeem };
}
