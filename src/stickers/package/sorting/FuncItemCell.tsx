import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { t } from '../../../core/texts/i18n';
import { FunctionToggle } from '../../FunctionToggle';
import { ActionTypeLabels } from '../actionTypes';
import { FunctionIcon } from '../FunctionIcon';
import { useTouchStickerThemedStyle } from '../useTouchSticker';

export interface FuncItemCellProps<Type extends string = string> {
  type: Type;
  isFirst?: boolean;
  isLast?: boolean;
  /** The sticker has it: it can be taken away, not added. */
  hasAdd?: boolean;
  onAdd?: (type: Type) => void;
  onDelete?: (type: Type) => void;
  /** Stands at the end of the row. */
  children?: ReactNode;
}

/** A function in the list of those that a sticker has or can have. */
export function FuncItemCell<Type extends string>(props: FuncItemCellProps<Type>) {
  const { type, isFirst, isLast, hasAdd, onAdd, onDelete, children } = props;
  const styles = useTouchStickerThemedStyle().sort;
  const key = ActionTypeLabels[type];
  const name = key ? t(key) : '';
  return (
    <View style={[styles.itemContainer, isFirst && styles.first, isLast && styles.last]}>
      <FunctionToggle
        name={name}
        isAdded={Boolean(hasAdd)}
        onPress={() => (hasAdd ? onDelete : onAdd)?.(type)}
      />
      <FunctionIcon type={type} size={24} />
      <Text style={styles.label} numberOfLines={1}>
        {name}
      </Text>
      {children}
    </View>
  );
}
