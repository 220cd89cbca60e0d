import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { t } from '../../core/texts/i18n';
import { ChoiceRows } from '../ChoiceRows';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { TransferPriceStore } from './TransferPriceStore';

export const TransferPriceEditScreen = observer(function TransferPriceEditScreen() {
  const [store] = useState(() => new TransferPriceStore());
  return (
    <SettingPage title={t('transfersDefaultPriceType')} source={store}>
      {() => (
        <ChoiceRows
          options={store.options}
          value={store.currPriceType}
          onChange={(key) => saveSetting(() => store.choose(key))}
        />
      )}
    </SettingPage>
  );
});
