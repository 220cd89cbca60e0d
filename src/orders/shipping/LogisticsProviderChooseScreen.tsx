/*
 * Lists the shop's logistics companies for two uses: with a handler in the route params a press
 * picks a company and goes back, without one it opens the edit form. The screen creates one
 * LogisticsStore, wraps it in a LogisticsChooseStore for the filter, and passes that same
 * LogisticsStore to the edit and import screens. A save or import there reloads the shared list,
 * so it shows here without a reading started by this screen. Adding, importing, editing and
 * switching are offered just to those with the settings permission.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Switch } from '../../components/form/Switch';
import { List } from '../../components/list/List';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { LogisticsChooseStore } from './LogisticsChooseStore';
import { type LogisticsProvider, LogisticsStore } from './LogisticsStore';

interface Params {
  /** Gets the company that is pressed; without it a press opens the company. */
  selectedHandler?: (provider: LogisticsProvider) => void;
}

/** The logistics companies with which the shop works. */
export const LogisticsProviderChooseScreen = observer(function LogisticsProviderChooseScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  // The function given to useState runs for the first render alone. Stores built directly in the
  // body would be new at each draw and lose the list and the state of the filter.
  const [store] = useState(() => new LogisticsChooseStore(new LogisticsStore()));
  // The screen can be opened without params, hence the empty object to take the handler from.
  const { selectedHandler } = route.params ?? {};
  const mayEdit = PermissionSvc.hasPermission(Features.funcSetting.setting);
  // The edit and import screens need the methods that save and import, which the choosing store
  // around it doesn't offer.
  const { logisticsStore } = store;

  const { emptiness } = useReading(() => store.fetchLogistics());

  // Without a company, as from the add button, the form opens for a new one.
  const edit = (provider?: LogisticsProvider) =>
    navigation.navigate('LogisticsProviderEditScreen', { store: logisticsStore, provider });

  function press(provider: LogisticsProvider) {
    // Without the permission a press does nothing here: the row stays readable but opens no form.
    if (!selectedHandler) {
      if (mayEdit) edit(provider);
      return;
    }
    // The switch above the list can bring disabled companies into view, so the filter alone
    // doesn't keep them from being picked. With showDisable on, a press on one whose flag isn't 1
    // leaves the screen open and the handler uncalled.
    if (provider.flag !== 1) return;
    selectedHandler(provider);
    navigation.goBack();
  }

  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('logisticsCompanies')}
        statusBarStyle="dark-content"
        navigationRightItem={mayEdit ? t('importLogisticsCompanies') : undefined}
        onRightClickHandler={() =>
          navigation.navigate('LogisticsProviderImportScreen', { store: logisticsStore })
        }
      />
      <FormSwitchCell
        style={styles.stopped}
        title={t('showDisabledOnes')}
        value={store.showDisable}
        onValueChange={() => store.switchShowState()}
      />
      <Page>
        <List
          data={store.dataSource}
          keyExtractor={({ id }: LogisticsProvider) => String(id)}
          ListEmptyComponent={emptiness}
          renderItem={({ item }: { item: LogisticsProvider }) => (
            <View style={styles.row}>
              <TouchableOpacity
                style={styles.main}
                accessibilityRole="button"
                onPress={() => press(item)}
              >
                <Text style={item.flag === 1 ? styles.name : styles.unused}>{item.name}</Text>
                <Text style={styles.note}>
                  {[item.code, item.telephone].filter(Boolean).join(' · ')}
                </Text>
              </TouchableOpacity>
              {mayEdit ? (
                <Switch
                  accessibilityLabel={item.name}
                  value={item.flag === 1}
                  onValueChange={() =>
                    withLoading(() => store.switchEnableState(item)).catch(showError)
                  }
                />
              ) : null}
            </View>
          )}
        />
      </Page>
      {mayEdit ? (
        <View style={[styles.bar, { paddingBottom: 10 + bottom }]}>
          <ConfirmButton text={t('add')} onPress={() => edit()} />
        </View>
      ) : null}
    </DuoContentSafeAreaView>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  // Shared by the entries below. In unused the spread comes first, so that its own colour wins
  // over one from text.value.
  const text = texts(theme);
  return StyleSheet.create({
    stopped: { marginBottom: 10 },
    row: {
      minHeight: 60,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    main: { flex: 1, minHeight: 60, justifyContent: 'center', gap: 3 },
    name: text.value,
    unused: { ...text.value, color: colors.qk_quaternaryInfoColor },
    note: text.note,
    bar: { padding: 10 },
  });
}
