import type { TextStyle } from 'react-native';
import type { Theme } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

/** How advice about one element looks, wherever it stands. */
export const hintPill = (theme: Theme) =>
  ({
    ...texts(theme).body,
    paddingVertical: 8,
    paddingHorizontal: 16,
    borderRadius: 18,
    overflow: 'hidden',
    color: theme.colors.qk_secondaryBackgroundColor,
    backgroundColor: theme.colors.qk_primaryInfoColor,
  }) satisfies TextStyle;
