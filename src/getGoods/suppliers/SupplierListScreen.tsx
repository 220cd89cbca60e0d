import { StyleSheet, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { SupplierList } from './SupplierList';
import { useListHeight } from './useListHeight';

export function SupplierListScreen({ navigation, route }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('provider')} />
      <DuoContentSafeAreaView style={styles.page}>
        <SupplierList navigation={navigation} listStyle={useListHeight(route.name)} />
      </DuoContentSafeAreaView>
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
