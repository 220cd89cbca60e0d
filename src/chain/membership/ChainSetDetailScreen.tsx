/*
 * Shows one chain with the number of its shops and of those still waiting, and leads on to the
 * screens that list or change them. The store loads the chain through useReading, and until it is
 * there the page shows `emptiness` in place of the rows. A finished request to add shops comes
 * back through `onDone`, which loads the chain again and informs the screen before this one.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { useReading } from '../../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChainSetDetailStore } from './ChainSetDetailStore';
import { JoinedFlag } from './ChainSvc';

interface Params {
  chainUniCode: string;
  /**
   * Serves as the title until the loaded chain brings a name of its own.
   */
  chainName?: string;
  /**
   * Lets the opener refresh what it shows; called after a request to add shops is done.
   */
  onChanged?: () => void;
}

/** One chain: which shops belong to it, and who else would like to. */
export const ChainSetDetailScreen = observer(function ChainSetDetailScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { chainUniCode, onChanged } = route.params;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // Created once for each mounted screen, so the loaded chain survives new renders. A later change
  // of `chainUniCode` in the params wouldn't reach this store.
  const [store] = useState(() => new ChainSetDetailStore(chainUniCode));
  const { renew, emptiness } = useReading(() => store.load());
  const chain = store.chainSetDetailModel;
  const { chainName = route.params.chainName ?? '' } = chain ?? {};
  // The empty lists stand in while nothing is loaded, so the counts and the conditions below need
  // no checks of their own.
  const { joinedShops = [], waitJoinShops = [], rofaName } = chain ?? {};

  const request = () =>
    navigation.navigate('RequestAddChainShopScreen', {
      chainUniCode,
      rofaName,
      waitJoinShops,
      // Runs while this screen may still lie beneath the next one, so it reloads its own data and
      // doesn't rely on being opened again.
      onDone() {
        renew();
        onChanged?.();
      },
    });
  // Both rows open the same screen, and the flag alone decides which shops it is asked for.
  const showShops = (joinedFlag: number) =>
    navigation.navigate('ChainShopListScreen', { chainUniCode, joinedFlag });

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={chainName}
        navigationRightItem={chain ? <Text style={styles.request}>{t('request')}</Text> : undefined}
        onRightClickHandler={request}
      />
      <DuoContentSafeAreaView>
        {chain ? (
          <ScrollView contentContainerStyle={styles.rows}>
            <FormEditorCell
              title={t('chainShops')}
              value={t('shopsInChain', { count: joinedShops.length })}
              onPress={() => showShops(JoinedFlag.joined)}
              showSeparator
            />
            {waitJoinShops.length ? (
              <FormEditorCell
                title={t('waitingToJoin')}
                value={t('shopsWaiting', { count: waitJoinShops.length })}
                onPress={() => showShops(JoinedFlag.waiting)}
                showSeparator
              />
            ) : null}
            {joinedShops.length ? (
              <FormEditorCell
                title={t('chainSuppliers')}
                onPress={() => navigation.navigate('ChainBindUpstreamScreen', { chainUniCode })}
              />
            ) : null}
            <Text style={[styles.note, { color: colors.qk_tertiaryInfoColor }]}>
              {t('requestNote')}
            </Text>
          </ScrollView>
        ) : (
          emptiness
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * The colour of the note is added where it is used, as only the text styles are taken from the
 * theme here.
 */
function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    request: text.link,
    rows: { paddingTop: 10 },
    note: { ...text.note, padding: 16 },
  });
}
