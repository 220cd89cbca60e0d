import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { CheckGoodsForOweCell } from './CheckGoodsForOweCell';
import { CheckGoodsStore } from './CheckGoodsStore';

/** What the shop has ordered from its suppliers and not got yet. */
export const GetGoodsCheckGoodsScreen = observer(function GetGoodsCheckGoodsScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new CheckGoodsStore());
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('checkGoods')} />
      <DuoContentSafeAreaView>
        <View style={styles.top}>
          <SearchBar
            style={styles.search}
            historyKey="GetGoodsCheckGoodsScreen"
            hint={t('searchByGoodsOrDress')}
            value={store.searchToken}
            onChangeText={(text) => store.setSearchToken(text)}
            onSubmitSearch={() => store.reload().catch(showError)}
          />
          <Text style={styles.hint}>{t('onlyShowThreeMonthInfo')}</Text>
        </View>
        <PagedList
          store={store}
          ItemSeparatorComponent={null}
          renderItem={({ item }) => (
            <CheckGoodsForOweCell
              item={item}
              onPress={() => withLoading(() => store.toggleOwed(item)).catch(showError)}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    top: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    search: { flex: 1 },
    hint: { ...texts(theme).caption, maxWidth: '40%', marginRight: 12 },
  });
}
