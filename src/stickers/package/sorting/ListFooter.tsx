/*
 * Lists the given types under a heading, each in a row that can add it. What is in the list is up
 * to the parent, which has to take a type out once it is added.
 */
import { Text, View } from 'react-native';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from '../useTouchSticker';
import { FuncItemCell } from './FuncItemCell';

interface Props<Type extends string> {
  /**
   * Each type may appear once only, since it is also the React key.
   */
  items: Type[];
  onAdd: (type: Type) => void;
}

/** The functions that can still be added. */
export function ListFooter<Type extends string>({ items, onAdd }: Props<Type>) {
  const styles = useTouchStickerThemedStyle().sort;
  const { canAddTitle } = useTouchStickerConstant().sort;
  // Leaves out the heading too when nothing remains to add.
  if (!items.length) return null;
  return (
    <>
      <View style={styles.heading}>
        <Text style={styles.headingText}>{canAddTitle}</Text>
      </View>
      <View style={styles.footerBlock}>
        {items.map((type, index) => (
          <FuncItemCell
            key={type}
            type={type}
            isFirst={!index}
            isLast={index === items.length - 1}
            onAdd={onAdd}
          />
        ))}
      </View>
    </>
  );
}
