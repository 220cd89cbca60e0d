import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { i18n, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { useDuoContextChangeReason } from '../../duo/DuoContextDraft';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { LOCALES } from '../../login/launch/applyLanguage';
import { ChoiceRows } from '../ChoiceRows';
import { chooseLanguage } from './chooseLanguage';

/** Each in its own words: whoever looks for his language may not read the present one. */
const NAMES: Record<string, string> = {
  'zh-cn': '简体中文',
  'zh-tw': '繁體中文',
  en: 'English',
  ja: '日本語',
  th: 'ไทย',
  ru: 'Русский',
  es: 'Español',
  ka: 'ქართული',
};

const options = Object.entries(NAMES).map(([key, title]) => ({ key, title }));

/** The language in which the user reads the application, on all his devices. */
export const languageSettingScreen = observer(function LanguageSettingScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [isSaving, setIsSaving] = useState(false);
  const blocker = useDuoContextChangeReason();
  const current = Object.keys(LOCALES).find((language) => LOCALES[language] === i18n.locale);

  async function choose(language: string) {
    setIsSaving(true);
    await withLoading(() => chooseLanguage(language)).catch(showError);
    setIsSaving(false);
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('languageSetting')} />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.content}>
          <View style={blocker ? styles.blocked : undefined}>
            <ChoiceRows
              options={options}
              value={current}
              disabled={isSaving || Boolean(blocker)}
              onChange={choose}
            />
          </View>
          {blocker ? <Text style={styles.blocker}>{blocker}</Text> : null}
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    content: { paddingVertical: 10 },
    blocked: { opacity: 0.35 },
    blocker: { ...texts(theme).caption, marginTop: 12, paddingHorizontal: 16, textAlign: 'center' },
  });
}
