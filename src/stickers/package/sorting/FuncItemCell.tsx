import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { IconFont } from '../../../components/icons/IconFont';
import { t } from '../../../core/i18n';
import { ActionTypeLabels } from '../actionTypes';
import { FunctionIcon } from '../FunctionIcon';
import { useTouchStickerTheme } from '../stickerTheme';
import { ThrottleButton } from '../ThrottleButton';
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
  const { theme } = useTouchStickerTheme();
  const styles = useTouchStickerThemedStyle().sort;
  const key = ActionTypeLabels[type];
  const name = key ? t(key) : '';
  return (
    <View style={[styles.itemContainer, isFirst && styles.first, isLast && styles.last]}>
      <ThrottleButton
        hitSlop={10}
        accessibilityLabel={t(hasAdd ? 'stickerRemove' : 'stickerAdd', { name })}
        onPress={() => (hasAdd ? onDelete : onAdd)?.(type)}
      >
        <IconFont
          name={hasAdd ? 'jian' : 'jia'}
          size={14}
          viewSize={20}
          circle
          color="#FFF"
          backgroundColor={hasAdd ? theme.redColor : theme.greenColor}
        />
      </ThrottleButton>
      <FunctionIcon type={type} size={24} />
      <Text style={styles.label} numberOfLines={1}>
        {name}
      </Text>
      {children}
    </View>
  );
}
