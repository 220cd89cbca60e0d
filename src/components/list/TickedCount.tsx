import { observer } from 'mobx-react-lite';
import type { ReactElement } from 'react';
import { StyleSheet, Text } from 'react-native';
import { t } from '../../core/texts/i18n';
import { Touchable } from '../form/Touchable';
import { IconFont } from '../icons/IconFont';
import { SlideModal } from '../picker/SlideModal';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { type TickedRows, TickedSheet } from './TickedSheet';

interface Props<Row> extends Omit<TickedRows<Row>, 'renderItem'> {
  /** Without it the number opens nothing. */
  renderItem?: TickedRows<Row>['renderItem'];
  /** How many are meant, where that can be more than those ticked one by one. */
  num?: number;
}

/** Says how many rows are ticked, and shows them. */
export const TickedCount = observer(function TickedCount(props: Props<unknown>) {
  const { ticked, renderItem, loadRows, num = ticked.size } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const canShow = renderItem && ticked.size > 0;

  function show() {
    if (!renderItem) return;
    SlideModal.show(<TickedSheet ticked={ticked} renderItem={renderItem} loadRows={loadRows} />, {
      slideModalType: 'bottom',
    });
  }

  return (
    <Touchable
      hitSlop={10}
      style={styles.count}
      accessibilityRole={canShow ? 'button' : undefined}
      disabled={!canShow}
      onPress={show}
    >
      <Text style={styles.text}>
        {t('alreadySel')} <Text style={styles.number}>{num}</Text>
      </Text>
      {canShow ? (
        <IconFont name="ic_arrow_10_up2" size={12} color={colors.qk_tertiaryInfoColor} />
      ) : null}
    </Touchable>
  );
}) as <Row>(props: Props<Row>) => ReactElement;

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    count: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    text: { ...texts(theme).body, color: colors.qk_primaryInfoColor },
    number: { color: colors.qk_primaryInfoColor, fontWeight: '600' },
  });
}
