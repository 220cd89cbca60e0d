/*
 * Runs the application's navigator with a handful of small screens in place of the real ones. As
 * the module loads, the screens are put into the shared route registry, which has to happen before
 * Navigator is rendered. Launch then moves on to the drawer, and from Home the buttons lead to a
 * bill, a goods editor with tabs and a result page. The screens share no state; what one needs
 * from another travels as route parameters.
 */
import { DrawerActions } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, TextInput, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { stores } from '../../core/stores';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import messageRoutes from '../../message/routes';
import { createVxTabNavigator } from '../../navigation/createVxTabNavigator';
import { defineRoutes } from '../../navigation/defineRoutes';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import { Navigator } from '../../navigation/Navigator';
import { routeRegistry } from '../../navigation/routeRegistry';
import type { Screen, ScreenProps } from '../../navigation/ScreenProps';

// Nobody is logged in here, so there is no shop to open.
stores.startBusiness = async () => undefined;

/**
 * Made once for the module, so that the tab navigator keeps its identity when Goods renders again.
 */
const Tab = createVxTabNavigator();

/**
 * Wraps a screen in an async loader that resolves to an object with a default field, the shape a
 * dynamic import of a module has. This lets a local component stand where a route expects a lazily
 * loaded one.
 */
const later = (screen: Screen) => async () => ({ default: screen });

// Object.assign writes into the registry itself, and a later source replaces an earlier route of
// the same name, so the screens defined here win over the message routes. The screens are passed
// to later before their text is reached, which works because function declarations are hoisted; as
// const components they would throw at this point.
Object.assign(
  routeRegistry,
  messageRoutes,
  defineRoutes({
    LaunchScreen: { place: 'start', load: later(Launch) },
    SidePage: { place: 'drawer', load: later(Menu) },
    Rail: { place: 'rail', load: later(() => null) },
    IndexTabScreen: { role: 'home_root', load: later(Home) },
    BillScreen: { load: later(Bill) },
    GoodsScreen: { load: later(Goods) },
    ResultScreen: { load: later(Result) },
  }),
);

/** The frame of the application with a few screens of its own. */
export default function NavigationEntry() {
  return <Navigator />;
}

/**
 * Draws nothing and serves to set things up before the first visible screen.
 */
function Launch({ navigation }: ScreenProps) {
  useEffect(() => {
    // Both settings are written before navigating, so they are in place by the time the next
    // screens open.
    LocalSettings.setLocalSettingByKey(LocalEventKeys.ENABLE_BACK_HOME, 2);
    LocalSettings.setLocalSettingByKey(LocalEventKeys.ASK_BEFORE_BACK_HOME, 2);
    navigation.navigate('DrawerScreen');
  }, [navigation]);
  return null;
}

/**
 * Opens the bill without parameters, unlike the button on Home, which sends a customer along.
 */
function Menu({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Page style={styles.menu}>
      <Button title="菜单里的开单" onPress={() => navigation.navigate('BillScreen')} />
    </Page>
  );
}

/**
 * Tries the ways out of a root screen: opening the drawer by a dispatched action, navigating with
 * and without parameters, and asking for a route that is not defined among the screens here.
 */
function Home({ navigation }: ScreenProps) {
  return (
    <Page>
      <NavigationHeaderWithRoute navigation={navigation} navigationTitleItem="首页" />
      <Button title="菜单" onPress={() => navigation.dispatch(DrawerActions.openDrawer())} />
      <Button
        title="开单"
        onPress={() => navigation.navigate('BillScreen', { customer: '王芳' })}
      />
      <Button title="货品" onPress={() => navigation.navigate('GoodsScreen')} />
      <Button title="还没有的页面" onPress={() => navigation.navigate('SomeLaterScreen')} />
    </Page>
  );
}

/**
 * The parameters may be missing altogether, as when the menu opens the bill, so the customer is
 * read with optional chaining and its line then ends after the label.
 */
function Bill({ navigation, route }: ScreenProps<{ customer?: string } | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Counts the presses of the header's right item and is shown in that item's own title, which
  // makes it visible that the handler ran and the header was updated.
  const [saves, setSaves] = useState(0);
  // The page name is appended to the configured base as it is, with no separator added in between.
  const openHelp = () =>
    navigation.navigate('WebScreen', { url: `${AppConfig.commonWebDocUrl}helpCenter` });
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigation={navigation}
        navigationTitleItem="销售单（一个很长很长很长很长的标题）"
        navigationRightItem={`保存 ${saves}`}
        onRightClickHandler={() => setSaves(saves + 1)}
        enableBackToHome="ask"
      />
      <Text style={styles.text}>客户：{route.params?.customer}</Text>
      <TextInput style={styles.input} placeholder="备注" />
      <Button
        title="选择"
        onPress={() =>
          navigation.navigate('ModalScreen', {
            // The sheet's content travels as a function in the route parameters. It receives the
            // modal's own navigation object, so goBack closes the sheet and leaves the bill open
            // beneath it.
            renderContent: (modal: ScreenProps['navigation']) => (
              <View style={styles.sheet}>
                <Button title="面板按钮" onPress={() => modal.goBack()} />
              </View>
            ),
          })
        }
      />
      <Button title="结算" onPress={() => navigation.navigate('ResultScreen')} />
      <Button title="帮助" onPress={openHelp} />
    </Page>
  );
}

/**
 * Both tabs use the same component and differ in their options: the first adds a save action,
 * which does nothing when pressed, and the second has a title alone.
 */
function Goods() {
  const save = { key: 'save', title: '保存', onPress: () => undefined };
  return (
    <Tab.Navigator lazy tabBarOptions={{ contentStyle: 'dark-content' }}>
      <Tab.Screen
        name="edit"
        component={Note}
        options={{ title: '资料', rightNavActions: [save] }}
      />
      <Tab.Screen name="statistics" component={Note} options={{ title: '统计' }} />
    </Tab.Navigator>
  );
}

/**
 * Shows the route name in the placeholder, which tells the two tabs apart. The input is
 * uncontrolled, so its text lives in the mounted field and is lost when that unmounts.
 */
function Note({ route }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return <TextInput style={styles.input} placeholder={`备注 ${route.name}`} />;
}

/**
 * Uses the light header variant with several right items. The theme hook is called inside the
 * header's props; this is allowed because it runs on every render, and it must not be moved behind
 * a condition.
 */
function Result({ navigation }: ScreenProps) {
  const options = ['销售', '退货', '换货'];
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigation={navigation}
        navigationTitleItem="开单成功"
        themeStyle="light-content"
        backgroundColor={useTheme().colors.chromeColor}
        navigationRightItems={['分享', '打印']}
        hideBottomLine
        showHintIcon
      />
      <Button title="回到单据" onPress={() => navigation.navigate('BillScreen')} />
      <Button title="完成" onPress={() => NavigationUtl.goBackTo('BillDetails', navigation)} />
      <Button
        title="类型"
        onPress={() => navigation.navigate('MenuScreen', { options, currSelected: 0 })}
      />
    </Page>
  );
}

/**
 * The role lets assistive technology announce the pressable as a button under its title.
 */
function Button({ title, onPress }: { title: string; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Pressable role="button" style={styles.button} onPress={onPress}>
      <Text style={styles.text}>{title}</Text>
    </Pressable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // Buttons and inputs share this box, so they line up. In input it is spread after the text style
  // and therefore wins wherever both set the same property.
  const box = {
    marginTop: 12,
    marginHorizontal: 16,
    padding: 14,
    borderRadius: 8,
    backgroundColor: colors.qk_secondaryBackgroundColor,
  };
  return StyleSheet.create({
    menu: { paddingTop: 44 },
    button: box,
    input: { ...text.name, ...box },
    sheet: { paddingBottom: 24, backgroundColor: colors.qk_primaryBackgroundColor },
    text: { ...text.name, margin: 4 },
  });
}
