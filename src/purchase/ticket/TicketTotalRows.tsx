import { observer } from 'mobx-react-lite';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { AssetImages } from '../../components/picture/AssetImages';
import { seesCosts } from '../../core/rights/seesCosts';
import { t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';

interface TotalsStore {
  purchaseNumber: string;
  purchaseMoney: string;
  update(key: 'purchaseNumber' | 'purchaseMoney', value: string): void;
}

/** Why a typed number can't be taken. */
const numberFault = (text: string) => (Number(text) ? null : t('pleaseInputNumber'));

/** How many pieces stand on a ticket, and for who may see costs what they come to. */
export const TicketTotalRows = observer(function TicketTotalRows({
  store,
}: {
  store: TotalsStore;
}) {
  const row = (title: string, key: 'purchaseNumber' | 'purchaseMoney') => (
    <FormEditorCell
      title={title}
      type="num"
      isQuantity={key === 'purchaseNumber'}
      value={store[key]}
      placeholder={spaced(AssetImages.str().请输入, title)}
      clearShouldCheckVal
      showErrorToast
      onValueChangeCheck={numberFault}
      onValueChange={(text) => store.update(key, text)}
      showSeparator
    />
  );
  return (
    <>
      {row(t('purchaseNumber'), 'purchaseNumber')}
      {seesCosts() ? row(t('purchaseAmount'), 'purchaseMoney') : null}
    </>
  );
});
