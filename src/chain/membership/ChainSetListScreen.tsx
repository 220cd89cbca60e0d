/*
 * Lists chains in pages under a button that opens the scanner. A tapped row and a scanned code
 * both lead to ChainSetDetailScreen through open, but a scanned one first asks the store whether
 * an application already waits. The detail screen is handed a callback that reloads this list, so
 * the rows follow what was changed there. The store is made once per mount and shared by the list,
 * the check and that callback.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { jumpToScan } from '../../components/scan/jumpToScan';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { tellUnreached } from '../../core/market/tellUnreached';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { ownedNavigation } from '../../duo/ownedNavigation';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { pairsIn } from '../links/readOwnedWidgetConnect';
import { ChainSetListStore } from './ChainSetListStore';
import type { Chain } from './ChainSvc';

/**
 * The paths are written out as literals because the bundler resolves each require while it builds,
 * so a path put together at run time would not be found.
 */
const PICTURES = {
  light: require('../../resource/img/join_chain_scan.png'),
  dark: require('../../resource/img/join_chain_scan_dark.png'),
};

/** The chains of the unit. A scanned code leads to another one. */
export const ChainSetListScreen = observer(function ChainSetListScreen({
  navigation,
}: ScreenProps) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  // The initializer runs on the first render only, so later renders keep the same store and its
  // loaded rows.
  const [store] = useState(() => new ChainSetListStore());

  // A tapped row passes its name and uses the screen's own navigation. A scan passes an empty name
  // and the navigation it got from ownedNavigation.
  const open = (chainUniCode: string, chainName = '', page = navigation) =>
    page.navigate('ChainSetDetailScreen', {
      chainUniCode,
      chainName,
      // The catch sits here so that a failed reload is reported even if the detail screen ignores
      // the returned promise.
      onChanged: () => store.reload().catch(showError),
    });

  async function openScanned(chainUniCode: string) {
    // Taken before the request starts, so the same object serves for the navigation after the
    // wait.
    const page = ownedNavigation(navigation);
    try {
      const { data } = await withLoading(() => store.checkChainState(chainUniCode));
      // A waiting request is announced but does not stop the flow: the detail screen opens either
      // way. Only a failed check skips it, since the error jumps past open.
      if (data?.val) Toast.show(t('chainRequestWaits'));
      open(chainUniCode, '', page);
    } catch (error) {
      showError(error);
    }
  }

  // A truthy answer from tellUnreached ends the expression there, and the scanner is not opened.
  const scan = () =>
    tellUnreached('partners') ||
    jumpToScan({
      params: {
        didReceivedData(code, done) {
          // A code that yields no pairs and one whose pairs lack chainUniCode both come out as
          // undefined here, and so get the same toast.
          const chainUniCode = pairsIn(code)?.chainUniCode;
          if (!chainUniCode) Toast.show(t('codeNotKnown'));
          // For a code without a chain done gets true, for a usable one false. It is called before
          // openScanned begins its request.
          done(!chainUniCode);
          // Not awaited: openScanned catches its own errors, so a failed check is shown there and
          // does not become an unhandled rejection.
          if (chainUniCode) openScanned(chainUniCode);
        },
      },
    });

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('chains')} />
      <DuoContentSafeAreaView>
        <DebouncedTouchable role="button" style={styles.scan} onPress={scan}>
          <Image
            source={PICTURES[theme.isDark ? 'dark' : 'light']}
            style={styles.picture}
            resizeMode="contain"
          />
          <View style={styles.scanTexts}>
            <Text style={styles.scanTitle}>{t('scanToJoinChain')}</Text>
            <Text style={styles.note}>{t('scanToJoinChainNote')}</Text>
          </View>
          <IconFont name="ic_scan" size={22} color={theme.colors.qk_primaryColor} />
        </DebouncedTouchable>
        <PagedList
          store={store}
          emptyText={stores.commonStore.unreached.partners ?? t('noChainYet')}
          renderItem={({ item }) => (
            <ChainRow chain={item} onPress={() => open(item.chainUniCode, item.chainName)} />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * Makes its second line from the two shop lists. With 3 shops joined and 2 waiting it has two
 * parts parted by a dot; with none waiting the second part is left out, while the joined count
 * stays even at 0.
 */
function ChainRow({ chain, onPress }: { chain: Chain; onPress: () => void }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // Both lists are optional in Chain, so the empty defaults let their lengths be read.
  const { chainName, joinedShops = [], waitJoinShops = [] } = chain;
  const states = [
    t('shopsInChain', { count: joinedShops.length }),
    ...(waitJoinShops.length ? [t('shopsWaiting', { count: waitJoinShops.length })] : []),
  ];
  return (
    <DebouncedTouchable role="button" style={styles.row} onPress={onPress}>
      <IconFont
        circle
        name="daiban-liansuo"
        size={18}
        viewSize={36}
        color={colors.qk_primaryColor}
        backgroundColor={colors.qk_quaternaryBackgroundColor}
      />
      <View style={styles.scanTexts}>
        <Text style={styles.name} numberOfLines={1}>
          {chainName}
        </Text>
        <Text style={styles.note}>{states.join(' · ')}</Text>
      </View>
      <IconFont name="ic_arrow_10" size={12} color={colors.qk_quaternaryInfoColor} />
    </DebouncedTouchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // Shared by the scan button and the list rows. The const assertions keep the literal types,
  // which would otherwise widen to string in a separate object and no longer fit a style.
  const row = {
    flexDirection: 'row' as const,
    alignItems: 'center' as const,
    gap: 12,
    paddingHorizontal: 16,
    backgroundColor: colors.qk_secondaryBackgroundColor,
  };
  return StyleSheet.create({
    scan: { ...row, marginVertical: 10, paddingVertical: 14 },
    picture: { width: 84, height: 63 },
    scanTexts: { flex: 1, gap: 4 },
    scanTitle: text.heading,
    note: text.note,
    row: { ...row, minHeight: 64, paddingVertical: 10 },
    name: text.name,
  });
}
