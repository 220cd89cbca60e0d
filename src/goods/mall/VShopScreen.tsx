import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { stores } from '../../core/stores';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** The shop's online mall: whether it is open, its prices and who serves it. */
export const VShopScreen = observer(function VShopScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { mallIsOpen, mallNewPriceMode } = stores.commonStore;

  function openPrices() {
    if (!mallNewPriceMode) navigation.navigate('MallPriceManagerScreen');
    else if (PermissionSvc.hasPermissionAndShowMessage(Features.funcSetting.setting)) {
      navigation.navigate('NewMallPriceEditScreen');
    }
  }

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('VShopScreen')} />
      <DuoContentSafeAreaView style={styles.page}>
        <SeparatorLine height={10} transparent />
        <FormEditorCell
          readOnly
          title={t('mallState')}
          value={t(mallIsOpen ? 'mallIsOpen' : 'mallIsClosed')}
          showSeperator
        />
        <ListViewTextArrowCell title={t('mallPrice')} tapHandler={openPrices} />
        <SeparatorLine />
        <ListViewTextArrowCell
          title={t('mallOperators')}
          tapHandler={() => navigation.navigate('MallOperatorScreen')}
        />
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
