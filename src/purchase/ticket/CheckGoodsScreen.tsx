/*
 * Shows a searchable, paged list of goods with the number sent next to the number stored. The
 * screen makes one CheckGoodsStore and hands it to PagedList, which draws a GoodsRow for each
 * item. Typing in the search field changes the store's token and then reloads the list. The rows
 * only display what they are given and lead nowhere.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { PagedList } from '../../components/list/PagedList';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { CheckGoodsStore } from './CheckGoodsStore';
import type { CheckedGoods } from './ReceiptSuppSvc';
import { supplierText } from './TicketSupplier';

/** What suppliers sent lately, beside what of it is in stock. */
export const CheckGoodsScreen = observer(function CheckGoodsScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The initialiser runs once per mount, so the search text and the loaded rows outlive a render
  // and are gone when the screen is left.
  const [store] = useState(() => new CheckGoodsStore());
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('goodsCheck')} />
      <DuoContentSafeAreaView>
        <View style={styles.top}>
          <View style={styles.search}>
            <SearchView
              hint={t('searchReceiptGoods')}
              historyKey="CheckGoodsScreen"
              onTextChange={(text) => {
                // The token must be set before the reload, as formData reads it from the store;
                // the other way round the list would answer the former search. A failed reload is
                // shown to the user.
                store.setSearchToken(text);
                store.reload().catch(showError);
              }}
            />
          </View>
          <Text style={styles.hint}>{t('onlyShowThreeMonthInfo')}</Text>
        </View>
        <PagedList
          store={store}
          ItemSeparatorComponent={null}
          showsVerticalScrollIndicator={false}
          renderItem={({ item }) => <GoodsRow item={item} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * Lays out picture, texts and two columns of figures. The stored figure turns orange only when it
 * is below the sent one: 12 sent and 8 stored is marked, 12 and 12 or 12 and 15 is not.
 */
function GoodsRow({ item }: { item: CheckedGoods }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { code, name, suppName, proDate, sentNum, storedNum, vxDocCaptions } = item;
  // A row may come without captions; both picture helpers then get undefined, and the name is
  // handed to the image view too.
  const pictures = vxDocCaptions?.docId;
  return (
    <View style={styles.card}>
      <KZImageView
        name={name}
        source={getUrlFromAllByHeight.getCoverFormDocVxCaption(pictures)}
        urls={getUrlFromAllByHeight.getOrgFormDocVxCaption(pictures)}
      />
      <View style={styles.text}>
        <Text style={styles.name} numberOfLines={1}>
          {name}
        </Text>
        <Text style={styles.note} numberOfLines={1}>{`${code}  ${supplierText(suppName)}`}</Text>
        <Text style={styles.note}>{DateUtl.dateText(proDate)}</Text>
      </View>
      <View style={styles.figures}>
        <Text style={styles.title}>{t('sentPieces')}</Text>
        <Text style={styles.figure}>{sentNum}</Text>
      </View>
      <View style={styles.figures}>
        <Text style={styles.title}>{t('storedPieces')}</Text>
        <Text style={[styles.figure, storedNum < sentNum && styles.missing]}>{storedNum}</Text>
      </View>
    </View>
  );
}

/**
 * The hint beside the search field may take 40% of the width at most, so the field keeps the rest.
 * minWidth on figures keeps the columns of short numbers in line from row to row.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    top: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    search: { flex: 1 },
    hint: { ...text.caption, maxWidth: '40%', marginRight: 12 },
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      marginTop: 10,
      marginHorizontal: 10,
      padding: 12,
      borderRadius: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    text: { flex: 1, gap: 4 },
    name: text.value,
    note: text.caption,
    figures: { minWidth: 48, alignItems: 'center', gap: 6 },
    title: text.caption,
    figure: text.amount,
    missing: { color: colors.qk_orangeColor },
  });
}
