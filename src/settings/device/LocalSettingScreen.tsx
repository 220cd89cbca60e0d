import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { KeyboardAwareScrollViewRef } from 'react-native-keyboard-controller';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormScroll } from '../../components/form/FormScroll';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Touchable } from '../../components/form/Touchable';
import { useLearnedByLooking } from '../../components/guide/newbie/useLearnedByLooking';
import { openHelpDoc } from '../../components/guide/openHelpDoc';
import { IconFont } from '../../components/icons/IconFont';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { userAlert } from '../../components/popup/userAlert';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { type TextKey, t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChoiceRows } from '../ChoiceRows';
import { saveSetting } from '../saveSetting';
import { hourFault } from './hourFault';
import { LocalSettingStore } from './LocalSettingStore';
import { type LocalRow, type LocalSection, localSections } from './localSections';

const trackSetting = (localAction: string) => track('UA_SETTING', { step: '本地', localAction });

interface SectionProps {
  store: LocalSettingStore;
  section: LocalSection;
  /** Which of its rows was searched for. */
  wanted?: TextKey;
}

const Section = observer(function Section({ store, section, wanted }: SectionProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { docId, more } = section;
  const rows = section.rows.filter(
    ({ isShown, needs }) => (isShown?.() ?? true) && (!needs || store.values[needs]),
  );

  async function change({ field, usage, allow }: LocalRow, isOn: boolean) {
    if (isOn && allow && !(await allow())) return AppAlert.alert(t('noticesNotAllowed'));
    store.set(field, isOn);
    if (usage) trackSetting(usage + Number(isOn));
  }

  return (
    <View>
      <View style={styles.heading}>
        <Text style={styles.headingText}>{t(section.title)}</Text>
        {docId && hasMakerPages() ? (
          <Touchable
            hitSlop={10}
            accessibilityRole="button"
            accessibilityLabel={t('lookHelpDoc')}
            onPress={() => openHelpDoc(docId)}
          >
            <IconFont name="ic_tips" size={14} color={colors.qk_primaryColor} />
          </Touchable>
        ) : null}
      </View>
      {rows.map((row, index) => (
        <View key={row.field}>
          {index ? <SeparatorLine /> : null}
          <FormSwitchCell
            style={row.title === wanted && styles.wanted}
            title={t(row.title)}
            value={store.values[row.field]}
            onValueChange={(isOn) => change(row, isOn).catch(showError)}
          />
        </View>
      ))}
      {more === 'hours' && store.values.alert ? <Hours store={store} /> : null}
      {more === 'dateRange' ? (
        <ChoiceRows
          value={store.filterDefaultDateRange}
          options={[
            { key: '0-0', title: t('today') },
            { key: '0-6', title: t('lastSevDays') },
            { key: '0-29', title: t('lastThirtyDays') },
          ]}
          onChange={store.setDateRange}
        />
      ) : null}
    </View>
  );
});

const Hours = observer(function Hours({ store }: { store: LocalSettingStore }) {
  const titles = ['remindableTimeRangeStart', 'remindableTimeRangeEnd'] as const;
  return titles.map((title, index) => {
    const end = index as 0 | 1;
    return (
      <View key={title}>
        <SeparatorLine />
        <FormEditorCell
          type="num"
          clearShouldCheckVal
          title={t(title)}
          value={store.range[end]}
          valSubfix={t('oClock')}
          placeholder={t('remindableTimeRangeHint')}
          onValueChangeCheck={(text) => hourFault(text, end, store.range)}
          onValueChange={(text) => store.setHour(end, Number(text))}
        />
      </View>
    );
  });
});

/** What holds on this device only, whoever uses it. */
export const LocalSettingScreen = observer(function LocalSettingScreen({
  navigation,
  route,
}: ScreenProps<{ title?: TextKey } | undefined>) {
  useLearnedByLooking('generalSettings');
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new LocalSettingStore());
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
  useEffect(() => {
    store.load().catch(showError);
  }, [store]);

  const wanted = route.params?.title;
  const scroll = useRef<KeyboardAwareScrollViewRef>(null);
  const place = useRef<View>(null);
  const { isLoaded } = store;
  useEffect(() => {
    if (isLoaded && wanted) scroll.current?.scrollTo({ y: place.current?.offsetTop ?? 0 });
  }, [isLoaded, wanted]);

  function save() {
    endEditing();
    return saveSetting(store.save);
  }

  async function backToDefault() {
    endEditing();
    const isConfirmed = await userAlert({ message: t('confirmBackDefaultConfig') }).then(
      () => true,
      () => false,
    );
    if (!isConfirmed) return;
    store.backToDefault();
    await save();
    trackSetting('重置');
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('localPreferences')}
        navigationRightItem={hasMakerPages() && t('lookHelpDoc')}
        onRightClickHandler={() => openHelpDoc('localPreferences')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll ref={scroll} style={styles.fill} contentContainerStyle={styles.content}>
          {store.isLoaded
            ? localSections
                .filter(({ isShown }) => isShown?.() ?? true)
                .map((section) => (
                  <View
                    key={section.title}
                    ref={
                      [section, ...section.rows].some(({ title }) => title === wanted)
                        ? place
                        : null
                    }
                  >
                    <Section store={store} section={section} wanted={wanted} />
                  </View>
                ))
            : null}
        </FormScroll>
        <Text style={styles.notice}>{t('onlyValidCurrentDevice')}</Text>
        <View style={styles.buttons}>
          <DebouncedTouchable
            role="button"
            style={[styles.button, !store.isLoaded && styles.waiting]}
            disabled={!store.isLoaded}
            onPress={backToDefault}
          >
            <Text style={styles.buttonText}>{t('backDefault')}</Text>
          </DebouncedTouchable>
          <ConfirmButton
            style={styles.save}
            title={t('saveSet')}
            disabled={!store.isLoaded}
            onPress={save}
          />
        </View>
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    fill: { flex: 1 },
    content: { paddingBottom: 10 },
    heading: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 16,
      paddingTop: 16,
      paddingBottom: 8,
    },
    headingText: text.note,
    wanted: { backgroundColor: colors.qk_quaternaryBackgroundColor },
    notice: { ...text.caption, paddingVertical: 8, textAlign: 'center' },
    buttons: {
      flexDirection: 'row',
      paddingVertical: 6,
      paddingRight: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    button: { flex: 1, height: 44, alignItems: 'center', justifyContent: 'center' },
    waiting: { opacity: 0.4 },
    buttonText: { ...text.name, color: colors.qk_primaryColor },
    save: { flex: 1 },
  });
}
