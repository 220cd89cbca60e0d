import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { RoundMode } from '../../bill/RoundMode';
import { stores } from '../../core/stores';
import { exampleText } from '../../core/texts/exampleText';
import { t } from '../../core/texts/i18n';
import { ChoiceRows } from '../ChoiceRows';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { BillRoundItStore } from './BillRoundItStore';
import { BillRoundItTypeHeader } from './BillRoundItTypeHeader';

/** Where people pay with nothing smaller than 5 or 10 cents. */
const { FiveCents, TenCents } = RoundMode;
const COINS = [
  {
    key: FiveCents,
    currencies: ['AUD', 'CAD', 'CHF', 'EUR', 'MYR', 'SGD'],
    title: 'roundToFiveCents',
    note: 'roundToFiveCentsNote',
  },
  { key: TenCents, currencies: ['CNY'], title: 'roundToTenCents', note: 'roundToTenCentsNote' },
] as const;

/** How the amounts of a sale become whole. Each choice holds at once. */
export const BillRoundItScreen = observer(function BillRoundItScreen() {
  const [store] = useState(() => new BillRoundItStore());
  const currency = stores.commonStore.moneyUnitData?.abbr ?? '';
  const coins = COINS.filter(
    ({ key, currencies }) => key === store.mode || currencies.some((one) => one === currency),
  );
  return (
    <SettingPage title={t('billRounding')} source={store}>
      {() => (
        <>
          <BillRoundItTypeHeader
            value={store.roundType}
            disable={store.isSaving}
            onValueChanged={(type) => saveSetting(() => store.chooseType(type))}
          />
          <ChoiceRows
            title={t('roundingMode')}
            value={store.mode}
            disabled={store.isSaving}
            options={[
              { key: RoundMode.None, title: t('noRounding') },
              ...coins.map(({ key, title, note }) => ({
                key,
                title: exampleText(title),
                note: exampleText(note),
              })),
              {
                key: RoundMode.Round,
                title: t('roundToNearest'),
                note: exampleText('roundToNearestNote'),
              },
              { key: RoundMode.Ceil, title: t('roundUp'), note: exampleText('roundUpNote') },
              { key: RoundMode.Floor, title: t('roundDown'), note: exampleText('roundDownNote') },
            ]}
            onChange={(mode) => saveSetting(() => store.chooseMode(mode))}
          />
        </>
      )}
    </SettingPage>
  );
});
