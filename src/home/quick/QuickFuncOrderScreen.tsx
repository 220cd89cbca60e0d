import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import {
  Animated,
  PanResponder,
  ScrollView,
  StyleSheet,
  Text,
  TouchableOpacity,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { Touchable } from '../../components/form/Touchable';
import { FuncIcon } from '../../components/icons/FuncIcon';
import { IconFont } from '../../components/icons/IconFont';
import { UnreadView } from '../../components/list/UnreadView';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { QuickFuncItem } from './quickFuncItems';

const ROW_HEIGHT = 56;

/** The user chooses the functions that he wants within reach, and puts them in order. */
export const QuickFuncOrderScreen = observer(function QuickFuncOrderScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const { quickFuncStore } = stores;
  const [isDragging, setDragging] = useState(false);
  const { listData: chosen, availableItems, isOrderChanged } = quickFuncStore;
  const others = availableItems.filter((item) => !chosen.includes(item));

  useEffect(() => {
    stores.quickFuncStore.renewFavorites();
  }, []);

  if (quickFuncStore.failure) {
    return (
      <Page>
        <NavigationHeaderWithRoute
          navigation={navigation}
          navigationTitleItem={t('editQuickFunctions')}
        />
        <UnreadView error={quickFuncStore.failure} onRetry={() => quickFuncStore.loadFavorites()} />
      </Page>
    );
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigation={navigation}
        navigationTitleItem={t('editQuickFunctions')}
      />
      <ScrollView
        style={styles.body}
        contentContainerStyle={styles.content}
        scrollEnabled={!isDragging}
      >
        <Text style={styles.title}>{t('myFunctions')}</Text>
        <View style={styles.card}>
          {chosen.map((item, index) => (
            <ChosenRow
              key={item.id}
              item={item}
              index={index}
              items={chosen}
              onDragging={setDragging}
            />
          ))}
          {!chosen.length && <Text style={styles.empty}>{t('noFunctionsChosen')}</Text>}
        </View>
        <Text style={styles.title}>{t('moreFunctions')}</Text>
        <View style={styles.card}>
          {others.map((item) => (
            <TouchableOpacity
              key={item.id}
              role="button"
              aria-label={t('addNamed', { name: item.text })}
              style={styles.row}
              onPress={() => quickFuncStore.addFunc(item.id)}
            >
              <Func item={item} />
              <IconFont
                name="jia"
                size={12}
                color="#FFFFFF"
                circle
                viewSize={20}
                backgroundColor="#35A873"
              />
            </TouchableOpacity>
          ))}
        </View>
      </ScrollView>
      <DebouncedTouchable
        accessibilityRole="button"
        disabled={!isOrderChanged}
        style={[styles.save, { paddingBottom: bottom }, !isOrderChanged && styles.disabled]}
        onPress={() => quickFuncStore.saveFavorites(undefined, () => navigation.goBack())}
      >
        <Text style={styles.saveText}>{t('save')}</Text>
      </DebouncedTouchable>
    </Page>
  );
});

function Func({ item }: { item: QuickFuncItem }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.func}>
      <FuncIcon
        name={item.iconName}
        backgroundColor={item.iconBackgroundColor}
        viewSize={32}
        showShadow={false}
      />
      <Text style={styles.name}>{item.text}</Text>
    </View>
  );
}

interface ChosenRowProps {
  item: QuickFuncItem;
  index: number;
  items: QuickFuncItem[];
  onDragging: (isDragging: boolean) => void;
}

/** A row that is dragged by its handle; the others make room while it passes them. */
function ChosenRow(props: ChosenRowProps) {
  const { item, index } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { quickFuncStore } = stores;
  const latest = useRef(props);
  latest.current = props;
  const [shift] = useState(() => new Animated.Value(0));
  const [isHeld, setHeld] = useState(false);

  const [handle] = useState(() => {
    let start = 0;
    function hold(isOn: boolean) {
      setHeld(isOn);
      latest.current.onDragging(isOn);
      shift.setValue(0);
    }
    return PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant() {
        start = latest.current.index;
        hold(true);
      },
      onPanResponderMove(_event, { dy }) {
        const { index: place, items } = latest.current;
        const wanted = start + Math.round(dy / ROW_HEIGHT);
        const next = Math.min(Math.max(wanted, 0), items.length - 1);
        if (next !== place) quickFuncStore.moveFunc(item.id, items[next].id);
        shift.setValue(dy - (next - start) * ROW_HEIGHT);
      },
      onPanResponderRelease: () => hold(false),
      onPanResponderTerminate: () => hold(false),
    });
  });

  return (
    <Animated.View
      style={[styles.row, isHeld && styles.held, { transform: [{ translateY: shift }] }]}
    >
      <Touchable
        role="button"
        aria-label={spaced(t('delete'), item.text)}
        hitSlop={12}
        onPress={() => quickFuncStore.removeFunc(item.id)}
      >
        <IconFont
          name="jian"
          size={12}
          color="#FFFFFF"
          circle
          viewSize={20}
          backgroundColor={colors.qk_redColor}
        />
      </Touchable>
      <Func item={item} />
      <View
        {...handle.panHandlers}
        testID={`drag-${index}`}
        style={styles.handle}
        hitSlop={{ top: 12, bottom: 12, left: 12, right: 12 }}
      >
        <IconFont name="ic_drag" size={20} color={colors.qk_quaternaryInfoColor} />
      </View>
    </Animated.View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    body: { flex: 1 },
    content: { width: '100%', maxWidth: 640, alignSelf: 'center', padding: 12, gap: 8 },
    title: { ...text.note, marginTop: 8, marginLeft: 4 },
    card: { borderRadius: 12, backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      height: ROW_HEIGHT,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 14,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    held: { zIndex: 1, boxShadow: '0 4px 16px #00000033' },
    func: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
    name: text.name,
    handle: { cursor: 'pointer', userSelect: 'none' },
    empty: { ...text.body, padding: 20, textAlign: 'center', color: colors.qk_tertiaryInfoColor },
    save: {
      minHeight: 49 * ScreenScale.heightScale(),
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_primaryButtonColor,
    },
    disabled: { opacity: 0.4 },
    saveText: { ...text.amount, color: colors.qk_depthBgInfoColor },
  });
}
