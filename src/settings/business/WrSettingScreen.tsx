import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { showError } from '../../components/popup/showError';
import { t } from '../../core/texts/i18n';
import { LocalRequireSettingSvc, SettingKeys } from '../LocalRequireSettingSvc';
import { ParameterStore } from '../ParameterStore';
import { ParameterSwitch } from '../ParameterSwitch';
import { SettingPage } from '../SettingPage';

const SHOW_PAY = 'rofa_link_pur_dist_show_pay';
const { WR_STORAGE_USE_PROVIDER_BARCODE: THEIR_BARCODES } = SettingKeys;

const device = LocalRequireSettingSvc.shared();

/** How the goods of a linked wholesaler come into stock. */
export const WrSettingScreen = observer(function WrSettingScreen() {
  const [store] = useState(() => new ParameterStore([SHOW_PAY]));
  const [source] = useState(() => ({
    get isLoaded() {
      return store.isLoaded;
    },
    load: () => Promise.all([store.load(), device.load()]),
  }));
  return (
    <SettingPage title={t('WrSettingScreen')} source={source}>
      {() => (
        <>
          <ParameterSwitch
            store={store}
            code={SHOW_PAY}
            title={t('payAtLinkStorage')}
            note={t('payAtLinkStorageNote')}
          />
          <FormSwitchCell
            title={t('scanUseBarcodes')}
            value={Boolean(device.settings.get(THEIR_BARCODES))}
            onValueChange={(isOn) => device.update(THEIR_BARCODES, isOn).catch(showError)}
          />
        </>
      )}
    </SettingPage>
  );
});
