import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { Animated, type ScrollView, StyleSheet, Text, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../../components/form/endEditing';
import { FormFooter } from '../../../components/form/FormFooter';
import { withLoading } from '../../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { animatesNatively } from '../../../platform/animatesNatively';
import { specsTitle } from '../specsTitle';
import { ColorSections } from '../stock/ColorSections';
import { FIXED_WIDTH, MultiPriceEditCell } from './MultiPriceEditCell';
import { MultiPriceEditStore, type MultiPriceParams } from './MultiPriceEditStore';
import { offsetToShow } from './offsetToShow';

const FIXED = 2 * FIXED_WIDTH;
const NARROWEST_COLUMN = 96;

/** The prices of a style that has its own for each colour and size. */
export function MultiPriceEditScreen({ navigation, route }: ScreenProps<MultiPriceParams>) {
  const { editable, onPriceChange } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new MultiPriceEditStore(route.params));
  const [translationX] = useState(() => new Animated.Value(0));
  const [pane, setPane] = useState({ width: 0, height: 0 });
  const scroller = useRef<ScrollView>(null);
  const offset = useRef(0);
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  const columns = store.priceItems.length;
  const shared = (pane.width - FIXED) / Math.max(1, columns);
  const itemWidth = Math.max(NARROWEST_COLUMN, shared);
  const width = Math.max(pane.width, FIXED + columns * itemWidth);

  function showColumn(index: number) {
    const left = FIXED + index * itemWidth - offset.current;
    const place = { offset: offset.current, left, width: itemWidth, fixedWidth: FIXED };
    const x = offsetToShow({ ...place, paneWidth: pane.width });
    if (x !== offset.current) scroller.current?.scrollTo({ x, animated: true });
  }

  async function confirm() {
    endEditing();
    await withLoading(() => store.settled);
    onPriceChange(store.takeAll());
    navigation.goBack();
  }

  const cell = { store, translationX, itemWidth, onFocusColumn: showColumn };
  const { spec1, spec2 } = stores.commonStore;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('pricesOfSkus', { specs: specsTitle() })}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <Page onLayout={({ nativeEvent }) => setPane(nativeEvent.layout)}>
          <Animated.ScrollView
            automaticallyAdjustKeyboardInsets
            ref={scroller}
            horizontal
            bounces={false}
            keyboardShouldPersistTaps="handled"
            scrollEventThrottle={16}
            onScroll={Animated.event([{ nativeEvent: { contentOffset: { x: translationX } } }], {
              useNativeDriver: animatesNatively,
              listener: ({ nativeEvent }: { nativeEvent: { contentOffset: { x: number } } }) => {
                offset.current = nativeEvent.contentOffset.x;
              },
            })}
          >
            <View style={{ width, height: pane.height }}>
              <View style={styles.head}>
                <Animated.View
                  style={[styles.fixed, { transform: [{ translateX: translationX }] }]}
                >
                  {[spec1.name, spec2.name].map((name) => (
                    <Text key={name} style={[styles.title, { width: FIXED_WIDTH }]}>
                      {name}
                    </Text>
                  ))}
                </Animated.View>
                {store.priceItems.map(({ code, name }) => (
                  <Text key={code} style={[styles.title, { width: itemWidth }]} numberOfLines={1}>
                    {name}
                  </Text>
                ))}
              </View>
              <ColorSections
                isWhole
                colors={store.colors}
                header={editable ? <MultiPriceEditCell {...cell} /> : null}
                renderColor={(color) => <MultiPriceEditCell {...cell} color={color} />}
              />
            </View>
          </Animated.ScrollView>
        </Page>
        <ReplacedNote store={store} />
        {editable && <FormFooter title={t('confirm')} onPress={confirm} />}
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
}

/** The columns that changed may be out of sight. */
const ReplacedNote = observer(function ReplacedNote({ store }: { store: MultiPriceEditStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return store.hasReplaced ? (
    <Text style={styles.replaced} accessibilityRole="alert">
      {t('colouredPricesFollowed')}
    </Text>
  ) : null;
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const backgroundColor = colors.qk_tertiaryBackgroundColor;
  return StyleSheet.create({
    head: { height: 40, flexDirection: 'row', alignItems: 'center', backgroundColor },
    fixed: {
      zIndex: 1,
      height: '100%',
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor,
    },
    title: { ...texts(theme).note, paddingHorizontal: 4, textAlign: 'center' },
    replaced: {
      ...texts(theme).note,
      color: colors.qk_primaryColor,
      paddingHorizontal: 16,
      paddingTop: 10,
      textAlign: 'center',
    },
  });
}
