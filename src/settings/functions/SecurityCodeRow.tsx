import { observer } from 'mobx-react-lite';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import { changeSecurityCode } from './changeSecurityCode';

/** The code that online refunds ask for. */
export const SecurityCodeRow = observer(function SecurityCodeRow() {
  return (
    <ListViewTextArrowCell
      title={t('securityCode')}
      value={t(stores.commonStore.securityCode ? 'alreadySet' : 'notSet')}
      tapHandler={changeSecurityCode}
    />
  );
});
