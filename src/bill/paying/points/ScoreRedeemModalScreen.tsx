import { StyleSheet, Text, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import { ScoreRedeemFields } from './ScoreRedeemFields';
import { useScoreRedeem } from './useScoreRedeem';

interface Params {
  store: SaleEditorStore;
}

/** Asks how many points pay, in points or in the money that they are worth. */
export function ScoreRedeemModalScreen({ navigation, route }: ScreenProps<Params>) {
  const { store } = route.params;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { redeem, ...typed } = useScoreRedeem(store);

  function confirm() {
    if (redeem()) navigation.goBack();
  }

  return (
    <KeyboardAwareScrollView
      style={styles.backdrop}
      contentContainerStyle={styles.content}
      keyboardShouldPersistTaps="handled"
    >
      <View style={styles.card} role="dialog">
        <Text style={styles.title} numberOfLines={1}>
          {t('scoreDeduction')}
        </Text>
        <Touchable
          style={styles.close}
          hitSlop={10}
          accessibilityRole="button"
          accessibilityLabel={t('close')}
          onPress={() => navigation.goBack()}
        >
          <IconFont name="ic_close" size={16} color={colors.qk_tertiaryInfoColor} />
        </Touchable>
        <ScoreRedeemFields {...typed} />
        <ConfirmButton style={styles.confirm} text={t('confirm')} onPress={confirm} />
      </View>
    </KeyboardAwareScrollView>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    backdrop: { flex: 1, backgroundColor: '#00000080' },
    content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 20 },
    card: {
      width: '100%',
      maxWidth: 360,
      padding: 20,
      borderRadius: 14,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, maxWidth: '85%', alignSelf: 'center' },
    close: { position: 'absolute', top: 16, right: 16 },
    confirm: { width: '85%', alignSelf: 'center' },
  });
}
