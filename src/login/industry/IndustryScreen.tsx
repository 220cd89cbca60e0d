/*
 * Lets the user choose the industry of a shop that has none yet and then opens the shop. enterApp
 * leads here when the user's data holds no industry. The choice stays local until the button hands
 * it to industrySelectionStore, which sends it to the server.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { formStyles } from '../formStyles';
import { logout } from '../logOut';
import { LoginPage } from '../page/LoginPage';
import { TextLink } from '../page/TextLink';
import { IndustryOptions } from './IndustryOptions';
import type { IndustryItem } from './IndustrySelectionStore';

/** A shop without an industry chooses one before it opens. */
export const IndustryScreen = observer(function IndustryScreen({ navigation }: ScreenProps) {
  const [chosen, setChosen] = useState<IndustryItem>();
  // The drawer opens in the callback, which the store calls only after the server has accepted;
  // after a failure the user stays here with the choice still marked.
  return (
    <LoginPage
      navigation={navigation}
      title={t('chooseIndustry')}
      subtitle={t('chooseIndustryTip')}
    >
      <IndustryOptions chosen={chosen} onChoose={setChosen} />
      <ConfirmButton
        style={formStyles.button}
        text={t('openShop')}
        disabled={!chosen}
        onClick={() =>
          chosen &&
          stores.industrySelectionStore.selectedIndustry(chosen, () =>
            navigation.navigate('DrawerScreen'),
          )
        }
      />
      <TextLink text={t('useOtherAccount')} onPress={logout} />
    </LoginPage>
  );
});
