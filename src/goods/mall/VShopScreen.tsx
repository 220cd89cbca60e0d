import { observer } from 'mobx-react-lite';
import { Text } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { ownedNavigation } from '../../duo/ownedNavigation';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** The shop's online mall: whether it is open, its prices and who serves it. */
export const VShopScreen = observer(function VShopScreen({ navigation }: ScreenProps) {
  const { mall, mallNewPriceMode, unreached } = stores.commonStore;
  const note = { ...texts(useTheme()).note, padding: 16 };

  async function openPrices() {
    if (!mallNewPriceMode) {
      navigation.navigate('MallPriceManagerScreen');
      return;
    }
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.funcSetting.setting)) return;
    const owned = ownedNavigation(navigation);
    try {
      // What isn't known, or was changed on another device, would be saved over.
      await withLoading(stores.priceTypeStore.getMallPriceItem);
      owned.navigate('NewMallPriceEditScreen');
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('VShopScreen')} />
      <DuoContentSafeAreaView>
        <SeparatorLine height={10} transparent />
        <FormEditorCell
          readOnly
          title={t('mallState')}
          value={t(mall.isOpen ? 'mallIsOpen' : 'mallIsClosed')}
          showSeparator
        />
        {unreached.mall ? (
          <Text style={note}>{unreached.mall}</Text>
        ) : (
          <>
            <ListViewTextArrowCell title={t('mallPrice')} tapHandler={openPrices} />
            <SeparatorLine />
            <ListViewTextArrowCell
              title={t('mallOperators')}
              tapHandler={() => navigation.navigate('MallOperatorScreen')}
            />
          </>
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});
