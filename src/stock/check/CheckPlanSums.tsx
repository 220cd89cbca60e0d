import { observer } from 'mobx-react-lite';
import { StyleSheet, Text } from 'react-native';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { TipModal } from '../../components/popup/TipModal';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { inUnits } from '../../core/texts/unitText';
import { HIDDEN } from './CheckBillEditorStore';
import { signed } from './CheckFigures';
import type { CheckPlanDetailStore } from './CheckPlanDetailStore';

interface Props {
  store: Pick<CheckPlanDetailStore, 'sumInfo' | 'isUnknown'>;
}

/** What a plan came to. A long number is cut off in its line, and shown whole when it is tapped. */
export const CheckPlanSums = observer(function CheckPlanSums({ store }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { totalNum = 0, profitNum, lossNum } = store.sumInfo;
  const unit = stores.goodPropsStore.defUnit ?? '';
  const sums = [
    [t('checkNumTitle'), store.isUnknown ? UNKNOWN_SUM : totalNum],
    [t('profitNum'), profitNum === undefined ? HIDDEN : signed(profitNum)],
    [t('lossNum'), lossNum === undefined ? HIDDEN : lossNum],
  ];
  return sums.map(([title, value]) => (
    <Text
      key={title}
      style={styles.sum}
      numberOfLines={1}
      accessibilityRole="button"
      onPress={() =>
        TipModal.show({
          title: String(title),
          contentText: inUnits(value, unit),
          contentHeight: 120,
        })
      }
    >
      {`${title} `}
      <Text style={styles.value}>{inUnits(value, unit)}</Text>
    </Text>
  ));
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    sum: text.note,
    value: { ...text.body, fontWeight: '600' },
  });
}
