import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { EmptyView } from '../../components/list/EmptyView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { clearingDayText } from './clearingDayText';
import { type CleanupConfig, ScoreCleanupSvc } from './ScoreCleanupSvc';
import { ScoreClearDatePicker } from './ScoreClearDatePicker';
import { ScoreRuleSettingsStore } from './ScoreRuleSettingsStore';
import type { ScoreStore } from './ScoreStore';
import { canEditScoreRules } from './scorePermission';
import { presentCleanupConflict } from './scorePrompts';

/** Clears all points on one day of the year, or never. */
export const ScoreClearSettingsScreen = observer(function ScoreClearSettingsScreen(
  props: ScreenProps<{ store: ScoreStore }>,
) {
  const { navigation, route } = props;
  const { store } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [settings] = useState(() => new ScoreRuleSettingsStore(store));
  const [isLoaded, setLoaded] = useState(false);
  const [failure, setFailure] = useState('');
  /** Where the switch stands while its save runs. */
  const [pending, setPending] = useState<boolean>();
  const requests = useRef(0);
  const isMounted = useRef(true);

  const load = useCallback(async () => {
    requests.current += 1;
    const request = requests.current;
    const isNewest = () => isMounted.current && request === requests.current;
    const readId = store.scoreSettingsReadId;
    setLoaded(false);
    setFailure('');
    try {
      const record = await ScoreCleanupSvc.loadCleanupConfig('clear');
      if (!isNewest()) return;
      if (readId !== store.scoreSettingsReadId || store.savingScoreSettings) {
        setFailure(t('scoreExpireBusy'));
        return;
      }
      store.setClearSettings(record);
      setLoaded(true);
    } catch (error) {
      if (isNewest()) setFailure((error as Error).message);
    }
  }, [store]);

  useEffect(() => {
    isMounted.current = true;
    load();
    const stop = navigation.addListener('beforeRemove', (event) => {
      if (settings.saving) event.preventDefault();
    });
    return () => {
      isMounted.current = false;
      stop();
    };
  }, [load, navigation, settings]);

  async function save(edits: CleanupConfig, confirmed = false) {
    if (!isMounted.current) return;
    requests.current += 1;
    setFailure('');
    try {
      await settings.saveClearSettings(edits, confirmed);
      if (!isMounted.current) return;
      setPending(undefined);
      Toast.success(t('saveSuccess'));
    } catch (error) {
      if (!isMounted.current) return;
      setPending(undefined);
      if (!presentCleanupConflict(error, () => save(edits, true))) {
        setFailure((error as Error).message);
      }
    }
  }

  const { clearingDay: days, autoScoreClearOpened } = store;
  const mayEdit = stores.userStore.isBoss() && canEditScoreRules() && !settings.saving;

  const chooseDay = () =>
    ScoreClearDatePicker.show({
      value: days,
      onConfirm: ([month, day]) => save({ flag: 1, month, day }),
    });

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('scoreClearYearly')} />
      <DuoContentSafeAreaView>
        {failure && !isLoaded ? (
          <EmptyView desc={failure} containReload onReloadHandler={load} />
        ) : null}
        {isLoaded ? (
          <ScrollView>
            <SeparatorLine height={10} transparent />
            <FormSwitchCell
              title={t('scoreClearYearly')}
              value={pending ?? autoScoreClearOpened}
              readOnly={!mayEdit}
              onValueChange={(isOn) => {
                setPending(isOn);
                const [month, day] = days;
                save(isOn ? { flag: 1, month, day } : { flag: 0 });
              }}
            />
            <SeparatorLine />
            {autoScoreClearOpened ? (
              <FormEditorCell
                title={t('scoreClearDate')}
                value={clearingDayText(days)}
                readOnly={!mayEdit}
                onPress={mayEdit ? chooseDay : undefined}
              />
            ) : null}
            <Text style={styles.note}>{t('scoreClearTip')}</Text>
            {failure ? <Text style={styles.failure}>{failure}</Text> : null}
          </ScrollView>
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    note: { ...text.note, margin: 16 },
    failure: { ...text.body, marginHorizontal: 16, color: colors.qk_redColor },
  });
}
