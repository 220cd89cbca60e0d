import { StyleSheet } from 'react-native';
import { AddGoodsWithImageCell } from './AddGoodsWithImageCell';
import type { CellProps } from './CellProps';

/** One style as a card that is as high on a wide window as on a phone. */
export const GoodsAddCell = (props: CellProps) => (
  <AddGoodsWithImageCell {...props} pictureStyle={styles.picture} />
);

const styles = StyleSheet.create({
  picture: { width: 156, maxWidth: '100%', alignSelf: 'center' },
});
