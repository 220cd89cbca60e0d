import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import {
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '../../core/texts/i18n';
import { searchable, searchFor } from '../../core/texts/searchable';
import type { WindowFrame } from '../../platform/measureInWindow';
import { keepFocus } from '../form/keepFocus';
import { Touchable } from '../form/Touchable';
import { useAnchor } from '../popup/useAnchor';
import { useOverlay } from '../popup/useOverlay';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { getDuoSearchHistoryGeometry } from './getDuoSearchHistoryGeometry';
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

/** Wraps a search field and lists its earlier searches beside it. */
export function SearchHistoryWrapper(props: Props) {
  const { historyKey, queryValue = '', blurInput, children, style, ref } = props;
  const frameView = useRef<View>(null);
  const { frame, room, open, close } = useAnchor(frameView);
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

  const isFound = searchFor(queryValue);
  const entries = list?.entries.filter(
    (entry) => isFound(entry) && searchable(entry) !== searchable(queryValue).trim(),
  );

  useOverlay(
    list && frame && entries?.length && historyKey ? (
      <HistoryList
        frame={frame}
        room={room}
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
  room: { left: number; right: number };
  entries: string[];
  onPick: (text: string) => void;
  onClear: () => void;
}

function HistoryList({ frame, room, entries, onPick, onClear }: HistoryListProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { top, bottom } = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  const bounds = { ...room, top, bottom: height - bottom };
  const place = getDuoSearchHistoryGeometry(frame, bounds, height);
  if (!place) return null;
  return (
    <View style={[styles.panel, place]} {...keepFocus}>
      <View style={styles.header}>
        <Text style={styles.title}>{t('searchHistory')}</Text>
        <Touchable hitSlop={10} accessibilityRole="button" onPress={onClear}>
          <Text style={styles.clear}>{t('clear')}</Text>
        </Touchable>
      </View>
      <ScrollView contentContainerStyle={styles.entries} keyboardShouldPersistTaps="handled">
        {entries.map((entry) => (
          <Touchable
            key={entry}
            hitSlop={7}
            style={styles.entry}
            accessibilityRole="button"
            onPress={() => onPick(entry)}
          >
            <Text style={styles.entryText} numberOfLines={1}>
              {entry}
            </Text>
          </Touchable>
        ))}
      </ScrollView>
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
      borderRadius: 12,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
      boxShadow: '0 4px 20px #00000033',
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
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    entryText: { ...text.note, color: colors.qk_primaryInfoColor },
  });
}
