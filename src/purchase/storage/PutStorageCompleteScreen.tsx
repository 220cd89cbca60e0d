import { StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { unitText } from '../../core/texts/unitText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** Goods of an order are in stock. */
export function PutStorageCompleteScreen({
  navigation,
  route,
}: ScreenProps<{ numberOfStorage: number }>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DuoContentSafeAreaView style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('storageInDone')}
        statusBarStyle="dark-content"
        navigationLeftItem={null}
      />
      <View style={styles.content}>
        <IconFont name="put_storage_com" size={36} color={colors.qk_greenColor} />
        <Text style={styles.text}>
          {`${t('storageIn')} `}
          <Text style={styles.num}>{route.params.numberOfStorage}</Text>
          {` ${unitText(route.params.numberOfStorage, stores.goodPropsStore.defUnit)}`}
        </Text>
      </View>
      <FormFooter
        title={t('done')}
        onPress={() => NavigationUtl.goBackTo('BillHistoryScreen', navigation)}
      />
    </DuoContentSafeAreaView>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_secondaryBackgroundColor },
    content: { flex: 1, alignItems: 'center', paddingTop: 80, gap: 20 },
    text: text.title,
    num: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
