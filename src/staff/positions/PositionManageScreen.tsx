import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { GuideBanner } from '../../components/guide/GuideBanner';
import { PagedList } from '../../components/list/PagedList';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppStorage } from '../../core/AppStorage';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PositionManageStore } from './PositionManageStore';
import type { Position } from './roleApi';

interface Params {
  /** "choose" hands the tapped position to `result`. */
  mode?: 'manage' | 'choose';
  result?: (position: Position) => void;
  /** Somebody is being allowed to log in, and needs a position for it. */
  fromAuthStaffAddPosition?: boolean;
}

const GUIDE = { key: 'authStaffAddPositionGuide' };

/** Says once that a missing position can be added from here. */
function usePositionGuide(isWanted: boolean) {
  const [isShown, setIsShown] = useState(false);
  useEffect(() => {
    if (!isWanted) return;
    AppStorage.load(GUIDE).catch(() => setIsShown(true));
  }, [isWanted]);
  function hide() {
    setIsShown(false);
    AppStorage.save({ ...GUIDE, data: true }).catch(() => undefined);
  }
  return { isShown, hide };
}

/** The positions of the shop, to change them or to choose one. */
export const PositionManageScreen = observer(function PositionManageScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const { mode, result, fromAuthStaffAddPosition = false } = route.params ?? {};
  const isChoice = mode === 'choose';
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new PositionManageStore(isChoice));
  const guide = usePositionGuide(isChoice && fromAuthStaffAddPosition);
  const mayEdit = PermissionSvc.hasPermission(Features.position.edit);

  function press(position: Position) {
    if (isChoice) {
      result?.(position);
      navigation.goBack();
    } else if (!mayEdit) Toast.show(t('noEditPositionPre'));
    else if (position.code === 'gm') Toast.show(t('bossPositionFixed'));
    else navigation.navigate('PositionAddScreen', { mode: 'edit', item: position, store });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(isChoice ? 'choosePosition' : 'positionManagement')}
        enableBackToHome={isChoice ? 'ask' : 'always'}
        navigationRightItem={mayEdit ? t('add') : undefined}
        onRightClickHandler={() => navigation.navigate('PositionAddScreen', { mode: 'add', store })}
      />
      <DuoContentSafeAreaView>
        {guide.isShown ? <GuideBanner title={t('positionGuide')} onRead={guide.hide} /> : null}
        {isChoice ? null : (
          <FormSwitchCell
            title={t('showStopPosition')}
            value={store.showStopped}
            onValueChange={(isShown) => store.setShowStopped(isShown)}
          />
        )}
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <ListViewTextArrowCell
              title={item.name}
              value={item.flag === 1 ? '' : t('stopped')}
              arrowHidden={isChoice}
              tapHandler={() => press(item)}
              extChildren={() =>
                item.areas?.length ? <Text style={styles.areas}>{listed(item.areas)}</Text> : null
              }
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    areas: {
      ...texts(theme).note,
      paddingHorizontal: 16,
      paddingBottom: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
