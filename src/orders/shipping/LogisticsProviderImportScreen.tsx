/*
 * Lists the standard companies page by page and lets the user tick those the shop takes over. The
 * ticks live in a LogisticsImportStore, created here around the LogisticsStore from the route, and
 * both the rows and the button with its count read them. Confirming sends the ticked companies
 * through these two stores, and the caller's list is reloaded along the way.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { PagedList } from '../../components/list/PagedList';
import type { Ticked } from '../../components/list/Ticked';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { counted } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { LogisticsImportStore } from './LogisticsImportStore';
import type { LogisticsStore, StandardCompany } from './LogisticsStore';
import { SimpleCheckBox } from './SimpleCheckBox';

/** Takes companies that everybody knows into the shop's own list. */
export const LogisticsProviderImportScreen = observer(function LogisticsProviderImportScreen({
  navigation,
  route,
}: ScreenProps<{ store: LogisticsStore }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  // Made once for the mounted screen, since a new one at each draw would forget the ticks and the
  // pages read. The LogisticsStore inside is the caller's own, so an import reaches the list the
  // caller shows.
  const [store] = useState(() => new LogisticsImportStore(route.params.store));

  // Goes back after a successful import alone. On failure the error is shown and the screen stays
  // with its ticks, so the same choice can be sent again.
  async function take() {
    try {
      await withLoading(() => store.importStdLogistic());
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('importLogisticsCompanies')}
        statusBarStyle="dark-content"
      />
      <Page>
        <PagedList
          store={store}
          renderItem={({ item }) => <CompanyRow company={item} ticked={store.ticked} />}
        />
      </Page>
      <View style={[styles.bar, { paddingBottom: 10 + bottom }]}>
        <ConfirmButton
          text={t('add') + counted(store.ticked.size)}
          disabled={!store.ticked.size}
          onPress={take}
        />
      </View>
    </DuoContentSafeAreaView>
  );
});

interface RowProps {
  company: StandardCompany;
  /**
   * The whole set is passed, not a boolean, so that the row itself reads its tick.
   */
  ticked: Ticked<StandardCompany>;
}

/**
 * As an observer the row draws again when its tick changes, even if the list around it doesn't.
 */
const CompanyRow = observer(function CompanyRow({ company, ticked }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Serves the row and the box alike, so a press on either has the same effect.
  const toggle = () => ticked.toggle(company);
  return (
    <TouchableOpacity style={styles.row} onPress={toggle}>
      <SimpleCheckBox checked={ticked.has(company)} onChange={toggle} />
      <Text style={styles.name}>{company.name}</Text>
      <Text style={styles.note}>{company.code}</Text>
    </TouchableOpacity>
  );
});

/**
 * Shared by the screen, which takes the bar, and the row, which takes the rest.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 52,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: { ...text.value, flex: 1 },
    note: text.note,
    bar: { padding: 10 },
  });
}
