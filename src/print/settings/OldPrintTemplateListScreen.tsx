import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { TextWithArrowView } from '../../components/form/TextWithArrowView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PrintManager } from '../PrintManager';
import { printedBills } from './printedBills';

/** Leads to what each kind of bill, and a label, says on paper. */
export const OldPrintTemplateListScreen = observer(function OldPrintTemplateListScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { usingPzcode, showPzcode, makesGoodsCodeTemplates } = stores.commonStore;
  // The shop's printers don't print by these templates.
  const hasGoodsCodes =
    !PrintManager.shared().isPrintV3 && showPzcode && (usingPzcode || makesGoodsCodeTemplates);
  const labels: { title: TextKey; screen: string }[] = [
    { title: 'labelTemplates', screen: 'TagPrintSettingScreen' },
    ...(hasGoodsCodes ? [{ title: 'goodsCodeLabels' as const, screen: 'PZMTagPrintScreen' }] : []),
  ];
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('whatBillsSay')} />
      <DuoContentSafeAreaView>
        <ScrollView>
          <Text style={styles.tip}>{t('holdsForShopTip')}</Text>
          {printedBills.map(({ billType, title }) => (
            <View key={billType}>
              <TextWithArrowView
                textName={t(title)}
                itemStyle={styles.row}
                onArrowClick={() =>
                  navigation.navigate('BillPrintSettingScreen', { billType, billName: t(title) })
                }
              />
              <SeparatorLine />
            </View>
          ))}
          <SeparatorLine height={10} transparent />
          {labels.map(({ title, screen }) => (
            <View key={screen}>
              <TextWithArrowView
                textName={t(title)}
                itemStyle={styles.row}
                onArrowClick={() => navigation.navigate(screen)}
              />
              <SeparatorLine />
            </View>
          ))}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    tip: { ...texts(theme).note, marginHorizontal: 16, marginVertical: 10 },
    row: {
      paddingLeft: 16,
      paddingRight: 16,
    },
  });
}
