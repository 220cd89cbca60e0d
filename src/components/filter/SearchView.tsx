import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { clickThrottle } from '../form/clickThrottle';
import { Touchable } from '../form/Touchable';
import { IconFont } from '../icons/IconFont';
import { jumpToScan } from '../scan/jumpToScan';
import { useTheme } from '../theme/ThemeKit';
import { SearchBar, type SearchBarProps } from './SearchBar';

interface Props extends Omit<SearchBarProps, 'value' | 'onChangeText'> {
  defaultValue?: string;
  /** Gets the text at most once per `throttleTime` milliseconds, the last one always. */
  onTextChange: (text: string) => void;
  throttleTime?: number;
  /** Offers to fill the field by a scan. */
  showScan?: boolean;
  onScanClick?: () => void;
  /** Empties the field when it takes the focus. */
  focusClearContent?: boolean;
}

/** A search field that reports while the user types, or takes a scanned code. */
export function SearchView(props: Props) {
  const { defaultValue = '', onTextChange, throttleTime = 200, showScan, onScanClick } = props;
  const { focusClearContent, ...searchBarProps } = props;
  const { colors } = useTheme();
  const [text, setText] = useState(defaultValue);
  const report = useRef(onTextChange);
  report.current = onTextChange;
  const throttled = useMemo(
    () => clickThrottle((next: string) => report.current(next), throttleTime, true),
    [throttleTime],
  );
  useEffect(() => () => throttled.cancel(), [throttled]);

  function change(next: string) {
    setText(next);
    throttled(next);
  }

  function scan() {
    onScanClick?.();
    jumpToScan({
      params: {
        didReceivedData(code, done) {
          done(false);
          change(code);
        },
      },
    });
  }

  return (
    <View style={styles.row}>
      <SearchBar
        {...searchBarProps}
        style={[styles.bar, props.style]}
        value={text}
        onChangeText={change}
        onFocus={focusClearContent && text ? () => change('') : undefined}
      />
      {showScan ? (
        <Touchable
          style={styles.scan}
          hitSlop={8}
          accessibilityRole="button"
          accessibilityLabel={t('scan')}
          onPress={scan}
        >
          <IconFont name="ic_scan" size={20} color={colors.qk_primaryInfoColor} />
        </Touchable>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  bar: { flex: 1 },
  scan: { paddingRight: 16 },
});
