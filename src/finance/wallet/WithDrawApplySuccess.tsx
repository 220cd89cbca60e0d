import { StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** The withdrawal is with the bank. */
export function WithDrawApplySuccess({
  navigation,
  route,
}: ScreenProps<{ id: number; money: number }>) {
  const { id, money } = route.params;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('withdraw')} />
      <DuoContentSafeAreaView>
        <View style={styles.head}>
          <IconFont name="ic_success" size={56} color={theme.colors.qk_greenColor} />
          <Text style={styles.title}>{t('withdrawalSent')}</Text>
          <Text style={styles.note}>{t('withdrawalTakesTime')}</Text>
        </View>
        <ListViewTextArrowCell title={t('withdrawalMoney')} value={moneyText(money)} arrowHidden />
        <ListViewTextArrowCell
          title={t('withDrawDetail')}
          tapHandler={() => navigation.replace('WithDrawDetailScreen', { id, money })}
        />
        <FormFooter text={t('done')} onClick={() => navigation.goBack()} />
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    head: { alignItems: 'center', gap: 10, paddingVertical: 40, paddingHorizontal: 20 },
    title: text.title,
    note: { ...text.note, textAlign: 'center' },
  });
}
