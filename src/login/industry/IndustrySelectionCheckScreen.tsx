/*
 * Asks for a verification code before the industry of the shop is changed. The chosen industry
 * arrives as a route param from IndustrySelectionScreen and appears by name in the warning.
 * Confirming hands the code and the option to industrySelectionStore, which ends the session on
 * success, and the user lands in the login stack.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { isLeavingForbidden } from '../logOut';
import { OwnCodeField } from '../page/OwnCodeField';
import type { IndustryItem } from './IndustrySelectionStore';

/** The change of the industry clears the shop: a code on the user's phone confirms it. */
export function IndustrySelectionCheckScreen({ route }: ScreenProps<{ option: IndustryItem }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [code, setCode] = useState('');
  // The whole option travels in the params, so this screen neither loads the list nor looks the
  // industry up.
  const { option } = route.params;

  function handleConfirm() {
    // Asked before the request, because a successful change logs the user out and cannot be taken
    // back from here.
    if (isLeavingForbidden()) return;
    // The code is trimmed here just as in the disabled check: " 1234 " is sent as "1234", and
    // blanks alone keep the button off. The callback runs only on success, after the session has
    // been forgotten; on a failure the screen stays open with the code still in the field.
    stores.industrySelectionStore.confirmChangedIndustry(code.trim(), option, () =>
      navigationRef.navigate('AuthStack'),
    );
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('changeIndustry')} />
      <View style={styles.band}>
        <Text style={styles.tip}>{t('changeIndustryWarning', { name: option.name })}</Text>
      </View>
      <View style={styles.column}>
        <View style={styles.form}>
          <OwnCodeField code={code} onChange={setCode} />
        </View>
        <ConfirmButton
          style={styles.confirm}
          text={t('confirmChangeIndustry')}
          disabled={!code.trim()}
          onClick={handleConfirm}
        />
      </View>
    </Page>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    band: {
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    tip: { ...text.note, color: colors.qk_orangeColor },
    column: { width: '100%', maxWidth: 640, alignSelf: 'center' },
    form: {
      marginTop: 12,
      paddingTop: 14,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    confirm: { marginHorizontal: 12, marginTop: 25 },
  });
}
