import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { RadioList } from '../../components/picker/RadioList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { exampleText } from '../../core/texts/exampleText';
import { type TextKey, t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { RebateEditPage } from './RebateEditPage';
import { RebateRulesStoreProvider, useRebateRulesStore } from './RebateRulesStoreProvider';
import { ExecType, REBATE_PRECISION_MODE } from './rebateRule';
import { StepField } from './StepField';

const { Round, Ceil, Floor, Retention } = REBATE_PRECISION_MODE;

const ROUNDINGS: [mode: string, title: TextKey, example?: TextKey][] = [
  [Round, 'round', 'roundTip4'],
  [Ceil, 'roundUp', 'roundTip2'],
  [Floor, 'roundDown', 'roundTip3'],
  [Retention, 'notRound'],
];

export const RebateByProportionScreen = (props: ScreenProps) => (
  <RebateRulesStoreProvider>
    <RebateByProportion {...props} />
  </RebateRulesStoreProvider>
);

/** A percentage of each bill comes back. */
const RebateByProportion = observer(function RebateByProportion(props: ScreenProps) {
  const { rebateMoneyStore: store } = useRebateRulesStore();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <RebateEditPage
      {...props}
      execType={ExecType.ByProportion}
      title={t('byProportionRule')}
      tips={t('proportionTips')}
    >
      <StepField index={0} field="num" title={t('rebateFromAmount')} />
      <StepField index={0} field="value" title={t('rebatePercent')} unit="%" />
      <Text style={styles.caption}>{t('selRoundMethodOfGiftAmount')}</Text>
      <RadioList
        value={store.rule?.roundMode}
        itemStyle={styles.rounding}
        onValueChanged={(_index, roundMode) => store.change({ roundMode })}
      >
        {ROUNDINGS.map(([mode, title, example]) => (
          <View key={mode} style={styles.texts}>
            <Text style={styles.title}>{t(title)}</Text>
            {example ? <Text style={styles.example}>{exampleText(example)}</Text> : null}
          </View>
        ))}
      </RadioList>
    </RebateEditPage>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    caption: { ...text.note, paddingHorizontal: 20, paddingTop: 16, paddingBottom: 8 },
    rounding: {
      minHeight: 56,
      paddingHorizontal: 20,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    texts: { gap: 4 },
    title: text.body,
    example: text.note,
  });
}
