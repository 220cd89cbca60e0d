import type { ReactElement, ReactNode } from 'react';
import type { StyleProp, TextStyle, ViewStyle } from 'react-native';
import type { Gradient } from '../components/theme/ThemeKit';

/** Where a right item stands: beside a single page on a wide window, the rail has room for it. */
interface DuoHeaderPresentation {
  placement: 'rail' | 'header';
}

export interface NavigationHeaderProps {
  navigation?: {
    goBack(): void;
    isFocused?(): boolean;
    canGoBack?(): boolean;
    getState?(): { index: number } | undefined;
  };
  /** A text or an element. */
  navigationTitleItem?: ReactNode;
  /** A title element, such as a search field, is as wide as the buttons beside it leave room for. */
  isTitleWide?: boolean;
  /** Replaces the back arrow; `null` shows nothing. */
  navigationLeftItem?: ReactNode;
  /** Stands beside the back arrow, as another way out. */
  besideLeftItem?: ReactNode;
  /** Replaces going back. */
  onLeftClickHandler?: () => void;
  navigationRightItem?: ReactNode;
  onRightClickHandler?: () => void;
  navigationRightItems?: ReactNode[];
  onRightItemsClickHandler?: (index: number) => void;
  /** Ends the editing of a text field before a right handler runs. */
  shouldCheckKeyboardFocus?: boolean;
  /** What a long press on the left item does, where the user has switched it on. */
  enableBackToHome?: 'never' | 'ask' | 'always';

  statusBarStyle?: 'dark-content' | 'light-content' | 'default';
  themeStyle?: 'default' | 'light-content';
  backgroundColor?: string | Gradient;
  hideBottomLine?: boolean;
  style?: StyleProp<ViewStyle>;
  titleItemTextStyle?: StyleProp<TextStyle>;
  itemTextStyle?: StyleProp<TextStyle>;
  rightTitleStyle?: StyleProp<TextStyle>;
  showHintIcon?: boolean;
  hintIconClick?: () => void;

  // The following matter only where several panes are shown side by side.
  duoOwnerId?: string;
  duoRail?: boolean;
  /** A title element gets the room beside the back arrow, where it would be too wide for the middle. */
  duoTitleFlow?: boolean;
  /** How much of that room stays free at its end. */
  duoTitleActionGap?: number;
  /** In place of `navigationRightItem`. With `duoRail` it may stand in the rail, as a `RailCell`. */
  renderDuoNavigationRightItem?: (presentation: DuoHeaderPresentation) => ReactElement | null;
}
