import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { DiscountCell } from '../../components/form/DiscountCell';
import { discountFrom, discountIn } from '../../core/numbers/discount';
import { fieldTexts } from '../../core/saving/SharedRecord';
import { type TextKey, t } from '../../core/texts/i18n';
import { partFault } from '../../core/texts/writtenDiscount';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChoiceRows } from '../ChoiceRows';
import { ParameterStore } from '../ParameterStore';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';

type Code = 'discount_for_guest' | 'unified_sales_discount';

/** Whose discount a sale begins with, and the share that belongs to the choice. */
const MODES: { key: string; title: TextKey; note: TextKey; share?: Code }[] = [
  {
    key: '0',
    title: 'discountByLevel',
    note: 'discountByLevelNote',
    share: 'discount_for_guest',
  },
  {
    key: '1',
    title: 'discountByCustomer',
    note: 'discountByCustomerNote',
    share: 'discount_for_guest',
  },
  { key: '2', title: 'discountByGoods', note: 'discountByGoodsNote' },
  {
    key: '3',
    title: 'discountForAll',
    note: 'discountForAllNote',
    share: 'unified_sales_discount',
  },
];

export const DiscountModeScreen = observer(function DiscountModeScreen(props: ScreenProps) {
  const { navigation, route } = props;
  const [store] = useState(
    () =>
      new ParameterStore(
        ['sales_discount_mode', 'discount_for_guest', 'unified_sales_discount'],
        fieldTexts(
          {},
          {
            sales_discount_mode: 'discountMode',
            discount_for_guest: 'discountForGuests',
            unified_sales_discount: 'discountForAll',
          },
        ),
      ),
  );
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
  const mode = store.value('sales_discount_mode');
  const share = MODES.find(({ key }) => key === mode)?.share;

  async function save() {
    if (await saveSetting(() => store.saveChanges())) navigation.goBack();
  }

  return (
    <SettingPage title={t('discountMode')} source={store} onSave={save} onBack={leave}>
      {() => (
        <>
          <ChoiceRows
            value={mode}
            options={MODES.map(({ key, title, note }) => ({ key, title: t(title), note: t(note) }))}
            onChange={(next) => store.change('sales_discount_mode', next)}
          />
          {share ? (
            <DiscountCell
              key={share}
              clearShouldCheckVal
              style={{ marginTop: 10 }}
              title={t(share === 'discount_for_guest' ? 'discountForGuests' : 'discountForAll')}
              value={discountIn('percent', store.value(share) || 1)}
              onValueChangeCheck={partFault}
              onValueChange={(typed) => store.change(share, discountFrom('percent', typed))}
            />
          ) : null}
        </>
      )}
    </SettingPage>
  );
});
