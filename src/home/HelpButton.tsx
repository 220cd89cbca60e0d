import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../components/form/Touchable';
import { IconFont } from '../components/icons/IconFont';
import { AppAlert } from '../components/popup/AppAlert';
import { showError } from '../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { saveParameter } from '../core/parameters/saveParameter';
import { UserParamKeys } from '../core/parameters/UserParamKeys';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';

const code = UserParamKeys.enable_counselor_floating_window;

/** Leads to the help centre, until the user needs it no more. */
export const HelpButton = observer(function HelpButton({ onPress }: { onPress: () => void }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const { isSpecialAccount, userParams } = stores.commonStore;
  if (isSpecialAccount || userParams[code] !== '1') return null;

  function askToHide() {
    AppAlert.alert(t('hideHelpButton'), t('hideHelpButtonHint'), [
      { text: t('cancel') },
      { text: t('hide'), onPress: () => saveParameter(code, false).catch(showError) },
    ]);
  }

  return (
    <View style={[styles.place, { bottom: bottom + 24 }]}>
      <Touchable
        role="button"
        aria-label={t('helpCentre')}
        hitSlop={10}
        style={styles.button}
        onPress={onPress}
      >
        <IconFont name="getGoods_service" size={18} color={colors.qk_secondaryInfoColor} />
      </Touchable>
      <Touchable
        role="button"
        aria-label={t('hideHelpButton')}
        hitSlop={8}
        style={styles.close}
        onPress={askToHide}
      >
        <IconFont name="ic_close2" size={8} color={colors.qk_depthBgInfoColor} />
      </Touchable>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    // In the margin beside the cards: no figure lies below it.
    place: { position: 'absolute', left: 0 },
    button: {
      width: 24,
      height: 44,
      borderTopRightRadius: 14,
      borderBottomRightRadius: 14,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
      boxShadow: '0 2px 10px #00000026',
    },
    close: {
      position: 'absolute',
      top: -8,
      right: -4,
      width: 16,
      height: 16,
      borderRadius: 8,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_quaternaryInfoColor,
    },
  });
}
