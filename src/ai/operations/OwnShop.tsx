import { observer } from 'mobx-react-lite';
import { Text } from 'react-native';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';

/** Suggestions are about one shop, reports often about several: says which one it is. */
export const OwnShop = observer(function OwnShop() {
  const { note } = texts(useTheme());
  return (
    <Text style={{ ...note, paddingHorizontal: 16, paddingVertical: 6 }}>
      {captioned(t('shop'), stores.userStore.user?.shopName ?? '')}
    </Text>
  );
});
