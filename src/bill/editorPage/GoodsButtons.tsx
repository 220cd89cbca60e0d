import { StyleSheet, View } from 'react-native';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { t } from '../../core/texts/i18n';

interface Props {
  onScan: () => void;
  onAdd: () => void;
  /** The step of a first job that is done with goods on the bill. */
  taskStepKey?: ShownStep;
}

/** The two ways to put goods on a bill by hand. */
export function GoodsButtons({ onScan, onAdd, taskStepKey }: Props) {
  return (
    <View style={styles.buttons}>
      <View style={styles.half}>
        <SecondaryButton icon="ic_scan" text={t('scanGoods')} onPress={onScan} />
      </View>
      <NewbieTaskWrapper taskStepKey={taskStepKey} autoDone={false} style={styles.half}>
        <SecondaryButton icon="jia" text={t('addGoods')} onPress={onAdd} />
      </NewbieTaskWrapper>
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: 12, paddingHorizontal: 16, paddingVertical: 12 },
  half: { flex: 1 },
});
