import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { RadioList } from '../../components/picker/RadioList';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { SystemParamKeys } from '../../core/parameters/SystemParamKeys';
import { saveParameter } from '../../core/parameters/saveParameter';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';

const MODES = [
  { key: '0', title: 'greatestMultiple' },
  { key: '1', title: 'multipliedMultiples' },
] as const;

/** What a sale earns when several multiples hold for it. */
export const AutoMultiPointsSettingsScreen = observer(function AutoMultiPointsSettingsScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const code = SystemParamKeys.multi_score_act_mode;
  const mode = stores.commonStore.systemParam[code] === '1' ? '1' : '0';

  async function choose(key: string) {
    if (key === mode) return;
    try {
      await withLoading(() => saveParameter(code, key));
      Toast.success(t('saveSuccess'));
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('multiPointsSettings')} />
      <DuoContentSafeAreaView>
        <Text style={styles.title}>{t('severalMultiples')}</Text>
        <RadioList
          value={mode}
          style={styles.options}
          itemStyle={styles.option}
          onValueChanged={(_index, key) => choose(key)}
        >
          {MODES.map(({ key, title }) => (
            <Text key={key} style={styles.text}>
              {t(title)}
            </Text>
          ))}
        </RadioList>
        <Text style={styles.note}>{t('severalMultiplesNote')}</Text>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    title: { ...text.note, paddingHorizontal: 16, paddingTop: 16, paddingBottom: 8 },
    options: { backgroundColor: colors.qk_secondaryBackgroundColor },
    option: { minHeight: 48, paddingHorizontal: 16, justifyContent: 'space-between' },
    text: text.value,
    note: { ...text.note, paddingHorizontal: 16, paddingTop: 8 },
  });
}
