import { useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CircleLogoIcon } from '../../components/icons/CircleLogoIcon';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { getCurrentDuoContextChangeBlocker } from '../../duo/DuoContextDraft';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { appVersion } from '../../platform/appVersion';
import type { CodePackage } from '../../platform/CodePackage';
import { codeUpdates } from '../../platform/codeUpdates';

/** Installs newer scripts, with which the application starts again. */
export function IncrementalUpgradeScreen({ route }: ScreenProps<{ packageInfo: CodePackage }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { packageInfo } = route.params;
  const [isInstalling, setInstalling] = useState(false);

  async function install() {
    const isUnsaved = Boolean(getCurrentDuoContextChangeBlocker());
    const question = { message: t('restartWithUnsaved'), showCancelBtn: true };
    if (isUnsaved && !(await asyncConfirmAlert(question))) return;
    setInstalling(true);
    Toast.loading(t('downloadingUpdate'));
    try {
      await codeUpdates.install(packageInfo);
    } catch (error) {
      setInstalling(false);
      Toast.dismiss(() => showError(error));
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('newVersion')} />
      <DuoContentSafeAreaView>
        <ScrollView contentContainerStyle={styles.content}>
          <CircleLogoIcon style={styles.logo} />
          <Text style={styles.version}>{`V${appVersion} · ${packageInfo.label}`}</Text>
          <Text style={styles.news}>{packageInfo.description || t('updateNews')}</Text>
        </ScrollView>
        <ConfirmButton
          style={styles.button}
          text={t('downloadAndRestart')}
          disabled={isInstalling}
          onPress={install}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    content: { alignItems: 'center', padding: 24 },
    logo: { width: 80, height: 80, marginTop: 24, marginBottom: 16 },
    version: text.heading,
    news: { ...text.body, maxWidth: 480, marginTop: 16, textAlign: 'center' },
    button: { width: '100%', maxWidth: 480, alignSelf: 'center', marginVertical: 16 },
  });
}
