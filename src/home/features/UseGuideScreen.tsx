import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { GradientBackground } from '../../components/guide/GradientBackground';
import { IconTextView } from '../../components/guide/IconTextView';
import { StepNumber } from '../../components/guide/StepNumber';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { openOnlinePayDesc } from '../../finance/onlinePay/openOnlinePay';

const STEPS: TextKey[] = ['onlinePayStepOpen', 'onlinePayStepScan', 'onlinePayStepMoney'];

/** How a shop collects money online. */
export function UseGuideScreen() {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <GradientBackground>
      <NavigationHeaderWithRoute navigationTitleItem={t('onlinePayGuide')} />
      <DuoContentSafeAreaView style={styles.page}>
        <ScrollView contentContainerStyle={styles.content}>
          <View style={styles.head}>
            <IconTextView
              iconConfig={{ name: 'ic_pay', size: 18, color: theme.colors.qk_primaryColor }}
              title={t('onlinePayInThreeSteps')}
            />
          </View>
          {STEPS.map((step, index) => (
            <View key={step} style={styles.step}>
              <StepNumber step={index + 1} />
              <Text style={styles.text}>{t(step)}</Text>
            </View>
          ))}
        </ScrollView>
        <ConfirmButton text={t('lookAtOnlinePay')} onPress={openOnlinePayDesc} />
      </DuoContentSafeAreaView>
    </GradientBackground>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    page: { flex: 1, width: '100%', maxWidth: 520, alignSelf: 'center', padding: 24 },
    content: { gap: 16, paddingBottom: 24 },
    head: { height: 48 },
    step: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 16,
      padding: 16,
      borderRadius: 12,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    text: { ...texts(theme).value, flex: 1 },
  });
}
