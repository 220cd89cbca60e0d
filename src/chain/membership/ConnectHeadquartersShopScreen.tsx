/*
 * Lets the owner pick the shops that join one chain and edit their names in it. Reading the store
 * ticks a first shop if it is among the rows; the add button then opens MultiShopChooseScreen with
 * the ticked ids, and the answer replaces the ticks. Confirming hands the store to joinChain, and
 * success puts the chain's detail screen in place of this one. Rows, ticks and typed names all
 * live in the store.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { useReading } from '../../components/list/useReading';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { captioned, listed } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChainDiaryShopCell } from './ChainDiaryShopCell';
import { ConnectHeadquartersShopStore } from './ConnectHeadquartersShopStore';
import { editShopName, joinChain } from './joinChain';

interface Params {
  chainUniCode: string;
  chainName: string;
}

/** After the owner has agreed to a head office: which of his shops join it, and under which names. */
export const ConnectHeadquartersShopScreen = observer(function ConnectHeadquartersShopScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { chainUniCode, chainName } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ConnectHeadquartersShopStore(chainUniCode));
  // The reload is started through useReading, which also supplies what is shown in place of the
  // form.
  const { isReading, emptiness } = useReading(() => store.reload());
  // Read during render, so the observer draws the form again when the rows, ticks or typed names
  // change.
  const { dataSource, selectedShops } = store;

  const choose = () =>
    navigation.navigate('MultiShopChooseScreen', {
      ids: selectedShops.map(({ shopId }) => shopId),
      // The answer replaces the former ticks and does not add to them. With rows 12 and 13,
      // choosing 13 and 11 ticks 13 alone, and choose returns the name of 11, which the toast then
      // reports as joined.
      onSuccess(shops: { id: number; name: string }[]) {
        const joined = store.choose(shops);
        if (joined.length) Toast.show(captioned(listed(joined), t('chainJoined')));
      },
    });

  async function join() {
    // Uses replace so that going back from the detail screen does not lead to a form already sent.
    // True also covers a request that still waits. On false the form stays with its ticks, and
    // that includes an empty selection, as this store starts without waiting shops.
    if (await joinChain(store)) navigation.replace('ChainSetDetailScreen', { chainUniCode });
  }

  // The form needs both rows and a finished reading. During a reload, or when no shop is left
  // outside the chain, emptiness takes its place, and the confirm button is gone with the form.
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('connectHeadquarters')} />
      <DuoContentSafeAreaView>
        {dataSource.length && !isReading ? (
          <>
            <ScrollView contentContainerStyle={styles.rows}>
              <Text style={styles.note}>{t('connectHeadquartersNote', { name: chainName })}</Text>
              <ChainDiaryShopCell
                titleView={<Text style={styles.title}>{t('joiningShops')}</Text>}
                shopItems={selectedShops}
                editShopHandler={(shop) => editShopName(store, shop)}
                containerStyle={styles.shops}
              >
                <SecondaryButton
                  isSmall
                  icon="jia"
                  accessibilityLabel={t('chooseShop')}
                  onPress={choose}
                />
              </ChainDiaryShopCell>
            </ScrollView>
            <FormFooter text={t('confirm')} onClick={join} />
          </>
        ) : (
          emptiness
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  // The rows container grows, so short content still fills the height of the scroll view.
  return StyleSheet.create({
    rows: { flexGrow: 1 },
    note: { ...text.note, padding: 16 },
    shops: { padding: 16 },
    title: { ...text.label, width: 110, paddingVertical: 6, lineHeight: 20 },
  });
}
