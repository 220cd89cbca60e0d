import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { RoundMode } from '../../bill/RoundMode';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { ChoiceRows } from '../ChoiceRows';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { BillRoundItStore } from './BillRoundItStore';
import { BillRoundItTypeHeader } from './BillRoundItTypeHeader';

/** Where the smallest coin is 5 cents. */
const FIVE_CENTS = ['AUD', 'CAD', 'CHF', 'EUR', 'MYR', 'SGD'];

/** How the amounts of a sale become whole. Each choice holds at once. */
export const BillRoundItScreen = observer(function BillRoundItScreen() {
  const [store] = useState(() => new BillRoundItStore());
  const hasFiveCents = FIVE_CENTS.includes(stores.commonStore.moneyUnitData?.abbr ?? '');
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
              ...(hasFiveCents || store.mode === RoundMode.FiveCents
                ? [
                    {
                      key: RoundMode.FiveCents,
                      title: t('roundToFiveCents'),
                      note: t('roundToFiveCentsNote'),
                    },
                  ]
                : []),
              { key: RoundMode.Round, title: t('roundToNearest'), note: t('roundToNearestNote') },
              { key: RoundMode.Ceil, title: t('roundUp'), note: t('roundUpNote') },
              { key: RoundMode.Floor, title: t('roundDown'), note: t('roundDownNote') },
            ]}
            onChange={(mode) => saveSetting(() => store.chooseMode(mode))}
          />
        </>
      )}
    </SettingPage>
  );
});
