import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { t } from '../../core/i18n';
import type { WindowFrame } from '../../platform/measureInWindow';
import { keepFocus } from '../form/keepFocus';
import { Touchable } from '../form/Touchable';
import { useAnchor } from '../popup/useAnchor';
import { useOverlay } from '../popup/useOverlay';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { searchHistory } from './searchHistory';

export interface SearchHistoryHandle {
  /** Lists the earlier searches that hold the current text. */
  show(onPick: (text: string) => void): void;
  hide(): void;
  /** Remembers a search. */
  save(text: string): void;
}

interface Props {
  historyKey?: string;
  queryValue?: string;
  blurInput?: () => void;
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
  ref?: Ref<SearchHistoryHandle>;
}

interface OpenList {
  entries: string[];
  onPick: (text: string) => void;
}

/** Wraps a search field and lists its earlier searches below it. */
export function SearchHistoryWrapper(props: Props) {
  const { historyKey, queryValue = '', blurInput, children, style, ref } = props;
  const frameView = useRef<View>(null);
  const { frame, open, close } = useAnchor(frameView);
  const [list, setList] = useState<OpenList>();
  const isWanted = useRef(false);

  function hide() {
    isWanted.current = false;
    close();
    setList(undefined);
  }

  useImperativeHandle(ref, () => ({
    async show(onPick) {
      if (!historyKey) return;
      isWanted.current = true;
      const [entries] = await Promise.all([searchHistory.load(historyKey), open()]);
      if (isWanted.current) setList({ entries, onPick });
    },
    hide,
    save(text) {
      if (historyKey) searchHistory.add(historyKey, text);
    },
  }));

  const query = queryValue.trim().toLowerCase();
  const entries = list?.entries.filter(
    (entry) => entry.toLowerCase().includes(query) && entry.toLowerCase() !== query,
  );

  useOverlay(
    list && frame && entries?.length && historyKey ? (
      <HistoryList
        frame={frame}
        entries={entries}
        onPick={(text) => {
          hide();
          list.onPick(text);
          blurInput?.();
        }}
        onClear={() => {
          hide();
          searchHistory.clear(historyKey);
        }}
      />
    ) : undefined,
    hide,
  );

  return (
    <View ref={frameView} style={style} collapsable={false}>
      {children}
    </View>
  );
}

interface HistoryListProps {
  frame: WindowFrame;
  entries: string[];
  onPick: (text: string) => void;
  onClear: () => void;
}

function HistoryList({ frame, entries, onPick, onClear }: HistoryListProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const place = { top: frame.y + frame.height, left: frame.x, width: frame.width };
  return (
    <View style={[styles.panel, place]} {...keepFocus}>
      <View style={styles.header}>
        <Text style={styles.title}>{t('searchHistory')}</Text>
        <Touchable hitSlop={10} accessibilityRole="button" onPress={onClear}>
          <Text style={styles.clear}>{t('clear')}</Text>
        </Touchable>
      </View>
      <View style={styles.entries}>
        {entries.slice(0, 10).map((entry) => (
          <TouchableOpacity
            key={entry}
            style={styles.entry}
            accessibilityRole="button"
            onPress={() => onPick(entry)}
          >
            <Text style={styles.entryText} numberOfLines={1}>
              {entry}
            </Text>
          </TouchableOpacity>
        ))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    panel: {
      position: 'absolute',
      paddingHorizontal: 16,
      paddingVertical: 12,
      borderBottomLeftRadius: 12,
      borderBottomRightRadius: 12,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
      boxShadow: '0 8px 16px #0000001f',
    },
    header: { flexDirection: 'row', justifyContent: 'space-between', marginBottom: 10 },
    title: text.note,
    clear: text.note,
    entries: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
    entry: {
      maxWidth: '100%',
      height: 30,
      paddingHorizontal: 12,
      borderRadius: 15,
      justifyContent: 'center',
      backgroundColor: colors.qk_quatemaryBackgroundColor,
    },
    entryText: { ...text.note, color: colors.qk_primaryInfoColor },
  });
}
