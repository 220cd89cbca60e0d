import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { captioned } from '../../core/texts/punctuation';
import { type Move, WarehouseType } from './WarehouseStore';

/** Says what moves, pieces and money, before it does. */
export function agreesToMove(type: WarehouseType, move: Move) {
  const { isNoSelect, stylesNum, goodsNum, amount } = move;
  const figures = [
    [t('styleCountTitle'), stylesNum],
    [t('inventory'), goodsNum],
    [t('stockCostTitle'), typeof amount === 'number' ? moneyText(amount) : amount],
  ].map(([title, figure]) => captioned(String(title), figure));
  return asyncConfirmAlert({
    title: t(type === WarehouseType.in ? 'seasonWarehouseIn' : 'seasonWarehouseOut'),
    message: [t(isNoSelect ? 'seasonMoveAll' : 'seasonMoveChosen'), ...figures].join('\n'),
    showCancelBtn: true,
  });
}
