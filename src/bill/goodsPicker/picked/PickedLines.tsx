import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import { FormScroll } from '../../../components/form/FormScroll';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import type { GoodsAddStore } from '../GoodsAddStore';
import { BillEditStashCell } from './BillEditStashCell';

/** What is picked and not on the bill yet, the latest first. */
export const PickedLines = observer(function PickedLines({ store }: { store: GoodsAddStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const lines = [...store.stashDetails.values()].reverse();
  const gifts = [...store.stashGiftDetails.values()].reverse();
  if (!lines.length && !gifts.length) return null;
  return (
    <FormScroll style={styles.lines} contentContainerStyle={styles.content}>
      {gifts.map((line) => (
        <BillEditStashCell key={`gift ${line.key}`} line={line} store={store} isGift />
      ))}
      {lines.map((line) => (
        <BillEditStashCell key={line.key} line={line} store={store} />
      ))}
    </FormScroll>
  );
});

const getStyles = ({ colors }: Theme) =>
  StyleSheet.create({
    lines: {
      flexGrow: 0,
      maxHeight: '40%',
      borderTopWidth: StyleSheet.hairlineWidth * 2,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    content: { paddingBottom: 10 },
  });
