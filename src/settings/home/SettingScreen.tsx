import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { ThemeModeSvc } from '../../core/ThemeModeSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { useDuoContextChangeReason } from '../../duo/DuoContextDraft';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { logout } from '../../login/logOut';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { appVersion } from '../../platform/appVersion';
import { AsyncHideWrapView } from '../AsyncHideWrapView';
import { AboutUsStore } from '../about/AboutUsStore';
import { offeredSettings, openSetting } from '../openSetting';
import type { SettingsConfigItem, SettingsGroup } from '../settingsConfigs';
import { getSearchList } from './getSearchList';
import { SettingSearchList } from './SettingSearchList';

const GROUP_TITLES: Record<SettingsGroup, TextKey> = {
  own: 'ownSettings',
  selling: 'sellingSettings',
  goods: 'goodsSettings',
  business: 'businessSettings',
  system: 'systemSettings',
};

const GROUPS = Object.keys(GROUP_TITLES) as SettingsGroup[];

/** Leads to everything that can be set, and finds it by a word. */
export const SettingScreen = observer(function SettingScreen({ navigation }: ScreenProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [isSearching, setIsSearching] = useState(false);
  const [typed, setTyped] = useState('');
  const [about] = useState(() => new AboutUsStore());
  const blocker = useDuoContextChangeReason();
  useEffect(() => about.getCodePushData(), [about]);
  const [appearance, setAppearance] = useState('');
  useEffect(() => {
    const read = () => ThemeModeSvc.getLocalTheme().then(({ value }) => setAppearance(value));
    read();
    return navigation.addListener('focus', read);
  }, [navigation]);
  const values: Partial<Record<TextKey, string>> = {
    aboutUs: versionText(about.codePushLabel),
    appearance,
  };

  const open = (item: SettingsConfigItem) => openSetting(navigation, item, 'setting');
  const offered = offeredSettings();

  function toggleSearch() {
    setTyped('');
    setIsSearching(!isSearching);
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={
          isSearching ? (
            <View style={styles.search}>
              <SearchView
                autoFocus
                style={styles.bar}
                contentContainerStyle={styles.field}
                hint={t('inputKeySearchFun')}
                onTextChange={setTyped}
              />
            </View>
          ) : (
            t('setting')
          )
        }
        isTitleWide={isSearching}
        navigationLeftItem={isSearching ? null : undefined}
        navigationRightItem={t(isSearching ? 'cancel' : 'funSearch')}
        onRightClickHandler={toggleSearch}
      />
      <DuoContentSafeAreaView>
        {isSearching ? (
          <SettingSearchList results={getSearchList(typed)} onOpen={open} />
        ) : (
          <ScrollView contentContainerStyle={styles.content}>
            {GROUPS.map((group) => {
              const items = offered.filter((item) => item.group === group);
              if (!items.length) return null;
              return (
                <View key={group}>
                  <Text style={styles.groupTitle}>{t(GROUP_TITLES[group])}</Text>
                  {items.map((item, index) => {
                    const row = (
                      <View key={item.title}>
                        {index > 0 ? <SeparatorLine /> : null}
                        <ListViewTextArrowCell
                          title={t(item.title)}
                          value={values[item.title] ?? ''}
                          valueTextStyle={{ color: colors.qk_tertiaryInfoColor }}
                          tapHandler={() => open(item)}
                        />
                      </View>
                    );
                    if (!item.asyncHidFc) return row;
                    return (
                      <AsyncHideWrapView key={item.title} asyncHidFc={item.asyncHidFc}>
                        {row}
                      </AsyncHideWrapView>
                    );
                  })}
                </View>
              );
            })}
            <DebouncedTouchable role="button" style={styles.logout} onPress={logout}>
              <Text style={styles.logoutText}>{t('logOutOfAccount')}</Text>
            </DebouncedTouchable>
            {blocker ? <Text style={styles.blocker}>{blocker}</Text> : null}
          </ScrollView>
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

const versionText = (label: string) => [`V${appVersion}`, label].filter(Boolean).join(' ');

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    search: { flex: 1, marginLeft: 16 },
    bar: { paddingHorizontal: 0, paddingVertical: 0 },
    field: { height: 34 },
    content: { paddingBottom: 32 },
    groupTitle: { ...text.note, paddingHorizontal: 16, paddingTop: 18, paddingBottom: 8 },
    logout: {
      minHeight: 49,
      marginTop: 24,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    logoutText: { ...text.name, color: colors.qk_redColor },
    blocker: { ...text.caption, marginTop: 8, paddingHorizontal: 16, textAlign: 'center' },
  });
}
