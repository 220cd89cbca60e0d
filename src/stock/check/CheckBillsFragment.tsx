import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { HistoryPage } from '../../bill/history/HistoryPage';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { GoodsPageProps } from '../../goods/list/GoodsIndexScreen';
import { CheckBillCell } from './CheckBillCell';
import { CheckBillHistoryStore } from './CheckBillHistoryStore';
import type { CheckBill } from './checkPlans';
import { useCheckUpdates } from './useCheckUpdates';

/** What was counted, by whom and when, whatever plan it belongs to. */
export const CheckBillsFragment = observer(function CheckBillsFragment(props: GoodsPageProps) {
  const { navigation, title } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new CheckBillHistoryStore());
  useCheckUpdates(() => store.reload());
  const open = ({ id }: CheckBill) => navigation.navigate('CheckPlanBillScreen', { billId: id });
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView style={styles.page}>
        <HistoryPage
          store={store}
          navigation={navigation}
          placeholder={t('searchByNoNameCodeRemark')}
          searchHistoryKey="checkBill"
          autoTypes={['billNo']}
          estimatedItemSize={66}
          onFound={open}
          renderItem={({ item }) => <CheckBillCell bill={item} onPress={() => open(item)} />}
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
