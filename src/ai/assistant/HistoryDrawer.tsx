/*
 * Shows the history as a panel that slides in from the left, with a small menu for each
 * conversation. HistoryDrawer draws nothing in place but hands a modal to the overlay while
 * visible is set; Drawer, inside that modal, groups the rows and holds which menu is open. The
 * lists and actions come in through the props, so a pin, a new name or an archiving appears here
 * once the parent passes new lists. Opening or starting a conversation closes the popup first,
 * whereas the menu's actions leave the drawer open.
 */
import { useContext, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { BackPress } from '../../components/popup/BackPress';
import { ModalContainer, PopupContext } from '../../components/popup/ModalContainer';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { useOverlay } from '../../components/popup/useOverlay';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { AssistantSvg } from '../chat/AssistantSvg';
import { palette } from '../chat/palette';
import { pictures } from '../chat/pictures';
import type { Conversation } from './assistantTypes';
import { dayKey, shopTime } from './timeTexts';

interface Props {
  visible: boolean;
  onClose: () => void;
  /**
   * Must come sorted: the sections appear in the order in which their first rows come.
   */
  conversations: Conversation[];
  archived: Conversation[];
  activeId: string;
  timeText: (ms: number) => string;
  isToday: (ms: number) => boolean;
  onOpen: (id: string) => void;
  onNewConversation: () => void;
  onTogglePin: (id: string) => void;
  /** Rejects where the name can't be saved. */
  onRename: (id: string, title: string) => Promise<void>;
  onArchive: (id: string) => void;
  onUnarchive: (id: string) => void;
  errorText: string;
  onRetry: () => void;
  /** Without it there are no tasks. */
  onOpenTasks?: () => void;
}

const WIDTH = 300;
/**
 * The 144 in the menu's left limit is this width and a margin of 8, so change both together.
 */
const MENU_WIDTH = 136;
/**
 * Serves both as the height of a choice and as the measure that keeps the menu above the bottom
 * edge, so the two stay in step.
 */
const MENU_ROW = 44;

/** All conversations, beside the one that is open. */
export function HistoryDrawer(props: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { visible, onClose } = props;
  // Called on each render, with undefined while hidden, because a hook may not be skipped. The
  // modal's hidden callback is onClose as well, so the parent learns of it when the drawer goes
  // away by itself.
  useOverlay(
    visible ? (
      <ModalContainer
        animationIn="slideInLeft"
        containerStyle={styles.side}
        swipeThreshold={60}
        onModalDidHidden={onClose}
      >
        <Drawer {...props} />
      </ModalContainer>
    ) : undefined,
    onClose,
  );
  return null;
}

const dateLabel = (ms: number) => {
  const date = shopTime(ms);
  // month() counts from 0, so 5 March has month 2 and is shown as 3.
  return t('assistantDay', { month: date.month() + 1, day: date.date() });
};

/**
 * A component of its own because it reads PopupContext from the modal around it; HistoryDrawer
 * itself stands outside that modal.
 */
function Drawer(props: Props) {
  const { conversations, archived, errorText, isToday } = props;
  const theme = useTheme();
  const colors = palette(theme);
  const styles = withPropsStyles(theme, getStyles);
  const { top, bottom } = useSafeAreaInsets();
  const window = useWindowDimensions();
  const popup = useContext(PopupContext);
  // The row whose menu is open and the height of the tap in the window; undefined means no menu.
  // There is one value for the whole drawer, so two menus can't be open together.
  const [menu, setMenu] = useState<{ conversation: Conversation; y: number }>();
  const [showsArchived, setShowsArchived] = useState(false);
  // A window narrower than 300 is filled; a wider one leaves the rest to the scrim.
  const width = Math.min(window.width, WIDTH);

  // Waits for the popup to close before going on, so the next conversation isn't opened beneath a
  // drawer that is still there. If closing rejects, the action isn't run.
  async function leave(then: () => void) {
    await popup.close();
    then();
  }

  // A Map keeps the order of first insertion, so the sections need no sorting of their own. Two
  // pinned rows, two of today and one of 3 May give three sections: the pins, today and that day.
  const sections = new Map<string, { title: string; rows: Conversation[] }>();
  for (const row of conversations) {
    // A pinned row goes under the pins whatever its day, so it isn't listed under its day as well.
    const key = row.pinned ? 'pinned' : dayKey(row.lastActiveAt);
    const title = isToday(row.lastActiveAt) ? t('today') : dateLabel(row.lastActiveAt);
    const section = sections.get(key) ?? {
      title: row.pinned ? t('assistantPinned') : title,
      rows: [],
    };
    // Setting a key that exists keeps its place in the Map, so later rows don't move a section,
    // and the title made for its first row stays.
    sections.set(key, { ...section, rows: [...section.rows, row] });
  }

  // Draws live and archived rows alike. Opening and the menu are two buttons side by side, not one
  // inside the other, so a press on the menu button isn't also one on the row.
  const renderConversation = (conversation: Conversation) => {
    const { id, title, preview, lastActiveAt } = conversation;
    return (
      <View key={id} style={[styles.row, id === props.activeId && styles.active]}>
        <Touchable
          accessibilityRole="button"
          accessibilityLabel={t('assistantOpen', { title })}
          style={styles.main}
          onPress={() => leave(() => props.onOpen(id))}
        >
          <View style={styles.line}>
            <Text numberOfLines={1} style={styles.title}>
              {title}
            </Text>
            <Text style={styles.time}>{props.timeText(lastActiveAt)}</Text>
          </View>
          <Text numberOfLines={1} style={styles.preview}>
            {preview || t('assistantNoPreview')}
          </Text>
        </Touchable>
        <Touchable
          accessibilityRole="button"
          accessibilityLabel={t('assistantActions')}
          testID={`conversation-more-${id}`}
          hitSlop={8}
          style={styles.more}
          onPress={({ nativeEvent }) => setMenu({ conversation, y: nativeEvent.pageY })}
        >
          <AssistantSvg source={pictures.more} size={16} color={colors.textSecondary} />
        </Touchable>
      </View>
    );
  };

  // The drawer starts at the window's top left corner and has its full height, so the pageY of a
  // tap can serve as the menu's top without conversion. The safe area insets are padding within
  // that height.
  return (
    <View
      style={[
        styles.drawer,
        { width, height: window.height, paddingTop: top, paddingBottom: bottom },
      ]}
    >
      <View style={styles.head}>
        <Text role="heading" style={styles.heading}>
          {t('assistantHistory')}
        </Text>
        {props.onOpenTasks && (
          <Touchable
            role="button"
            aria-label={t('assistantTasks')}
            hitSlop={8}
            onPress={props.onOpenTasks}
          >
            <AssistantSvg source={pictures.task} color={colors.textSecondary} />
          </Touchable>
        )}
      </View>
      <Touchable role="button" style={styles.create} onPress={() => leave(props.onNewConversation)}>
        <AssistantSvg source={pictures.newConversation} size={16} color={colors.onPrimarySoft} />
        <Text style={styles.createText}>{t('assistantNewConversation')}</Text>
      </Touchable>
      {!!errorText && (
        <View style={styles.error}>
          <Text style={styles.errorText}>{errorText}</Text>
          <Touchable role="button" hitSlop={10} onPress={props.onRetry}>
            <Text style={styles.retry}>{t('retry')}</Text>
          </Touchable>
        </View>
      )}
      <ScrollView contentContainerStyle={styles.list}>
        {[...sections].map(([key, { title, rows }]) => (
          <View key={key} style={styles.section}>
            <Text style={styles.day}>{title}</Text>
            {rows.map(renderConversation)}
          </View>
        ))}
        {archived.length > 0 && (
          <View style={styles.section}>
            <Touchable
              role="button"
              aria-expanded={showsArchived}
              hitSlop={8}
              onPress={() => setShowsArchived(!showsArchived)}
            >
              <Text style={styles.day}>{t('assistantArchived', { count: archived.length })}</Text>
            </Touchable>
            {showsArchived && archived.map(renderConversation)}
          </View>
        )}
      </ScrollView>
      {menu && (
        <RowMenu
          {...props}
          conversation={menu.conversation}
          place={{
            left: Math.min(window.width - 144, width - 104),
            top: Math.min(menu.y, window.height - bottom - 3 * MENU_ROW - 8),
          }}
          onClose={() => setMenu(undefined)}
        />
      )}
    </View>
  );
}

interface MenuProps extends Props {
  conversation: Conversation;
  /**
   * Drawer keeps the menu inside the window. At 390 wide, left is min(246, 196) = 196; at 320 wide
   * it is min(176, 196) = 176, which leaves 8 beside the menu. At 800 high with a bottom inset of
   * 34, top is at most 800 - 34 - 132 - 8 = 626, so a tap at 700 opens the menu at 626.
   */
  place: { left: number; top: number };
}

/**
 * onClose closes only the menu here: Drawer passes its own after spreading the props, which
 * replaces the one that closes the drawer. Going back and a press beside the menu call it too.
 */
function RowMenu({ conversation, place, onClose, ...props }: MenuProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { id, title, pinned, archived } = conversation;
  const rename = () =>
    PromptInputDialog.show({
      title: t('assistantRename'),
      defaultText: title,
      maxLength: 60,
      noDismissWhenCheckFail: true,
      // The promise is returned to the dialog, so a rejected save reaches it.
      onConfirm: (text) => props.onRename(id, text),
    });
  // An archived conversation has no pin choice, so its menu has two rows and a live one's three;
  // the placing of the menu counts on three at most. The map at the end only gives the pairs their
  // type.
  const choices: [label: string, choose: () => void][] = [
    ...(archived
      ? []
      : [[t(pinned ? 'assistantUnpin' : 'assistantPin'), () => props.onTogglePin(id)] as const]),
    [t('assistantRename'), rename],
    archived
      ? [t('assistantUnarchive'), () => props.onUnarchive(id)]
      : [t('assistantArchive'), () => props.onArchive(id)],
  ].map(([label, choose]) => [label as string, choose as () => void]);
  return (
    <>
      <BackPress onBack={onClose} />
      <Pressable
        style={StyleSheet.absoluteFill}
        accessible={false}
        focusable={false}
        onPress={onClose}
      />
      <View role="menu" style={[styles.menu, place]}>
        {choices.map(([label, choose]) => (
          <Touchable
            key={label}
            role="menuitem"
            style={styles.choice}
            onPress={() => {
              // The menu closes before the action runs, so the rename prompt isn't shown over an
              // open menu.
              onClose();
              choose();
            }}
          >
            <Text style={styles.choiceText}>{label}</Text>
          </Touchable>
        ))}
      </View>
    </>
  );
}

/**
 * Shared by all three components. A row has a transparent border from the start, so marking the
 * active one changes its colours without shifting its content.
 */
function getStyles(theme: Theme) {
  const colors = palette(theme);
  const size = ScreenScale.fontSize;
  return StyleSheet.create({
    side: { alignItems: 'flex-start', justifyContent: 'flex-start', backgroundColor: colors.scrim },
    drawer: { backgroundColor: colors.bg },
    head: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      height: 48,
      paddingHorizontal: 16,
    },
    heading: { fontSize: size(17), fontWeight: '600', color: colors.text },
    create: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
      height: 44,
      marginHorizontal: 12,
      marginBottom: 8,
      borderRadius: 22,
      borderWidth: 1,
      borderColor: colors.primarySoftBorder,
      backgroundColor: colors.primarySoft,
    },
    createText: { fontSize: size(14), color: colors.onPrimarySoft },
    error: {
      gap: 6,
      marginHorizontal: 12,
      marginVertical: 8,
      padding: 12,
      borderRadius: 10,
      backgroundColor: colors.fill,
    },
    errorText: { fontSize: size(13), color: colors.textSecondary },
    retry: { fontSize: size(13), color: colors.primary },
    list: { paddingHorizontal: 12, paddingBottom: 16 },
    section: { gap: 6, marginTop: 10 },
    day: { marginLeft: 4, fontSize: size(12), color: colors.textTertiary },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      borderRadius: 12,
      borderWidth: 1,
      borderColor: 'transparent',
      backgroundColor: colors.surface,
    },
    active: { borderColor: colors.primarySoftBorder, backgroundColor: colors.primarySoft },
    main: { flex: 1, gap: 3, paddingVertical: 10, paddingLeft: 12 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    title: { flex: 1, fontSize: size(15), color: colors.text },
    time: { fontSize: size(11), color: colors.textTertiary },
    preview: { fontSize: size(12), color: colors.textTertiary },
    more: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
    menu: {
      position: 'absolute',
      width: MENU_WIDTH,
      borderRadius: 10,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.panelBorder,
      backgroundColor: colors.panel,
      boxShadow: '0 4px 20px #00000033',
    },
    choice: { height: MENU_ROW, justifyContent: 'center', paddingHorizontal: 16 },
    choiceText: { fontSize: size(14), color: colors.text },
  });
}
