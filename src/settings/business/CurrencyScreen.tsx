import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { t } from '../../core/texts/i18n';
import { bracketed } from '../../core/texts/punctuation';
import { ChoiceRows } from '../ChoiceRows';
import { SettingPage } from '../SettingPage';
import { saveSetting } from '../saveSetting';
import { CurrencyStore } from './CurrencyStore';

/** The money in which the business reckons. Amounts stay as they are, so it asks first. */
export const CurrencyScreen = observer(function CurrencyScreen() {
  const [store] = useState(() => new CurrencyStore());

  async function choose(abbr: string) {
    const message = t('confirmCurrency');
    if (abbr === store.current || !(await asyncConfirmAlert({ message, showCancelBtn: true })))
      return;
    await saveSetting(() => store.choose(abbr));
  }

  return (
    <SettingPage title={t('currencySetting')} source={store}>
      {() => (
        <ChoiceRows
          value={store.current}
          options={store.currencies.map(({ abbr, name, symbol }) => ({
            key: abbr,
            title: name + bracketed(symbol),
          }))}
          onChange={choose}
        />
      )}
    </SettingPage>
  );
});
