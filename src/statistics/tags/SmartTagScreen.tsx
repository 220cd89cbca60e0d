import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { TabsView } from '../../components/filter/TabsView';
import { showError } from '../../components/popup/showError';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { firstShops } from '../shopFilter';
import { LabelMode } from './LabelMode';
import { SmartTagSettingStore } from './SmartTagSettingStore';
import { SmartTagView } from './SmartTagView';
import { openTags, seenTags } from './smartTagStores';
import { UnsalableTagView } from './UnsalableTagView';

interface Params {
  /** The opener's shops, joined by ",". */
  shopId?: string | number;
  /** The tag that is shown first. */
  mode?: LabelMode;
}

const { funcSetting, goods } = Features;

function reloadAll(tags: ReturnType<typeof openTags>) {
  for (const each of seenTags(tags)) each.reload().catch(showError);
}

/** The goods of the shop by how they sell, and what to do about them. */
export const SmartTagScreen = observer(function SmartTagScreen({
  navigation,
  route,
}: ScreenProps<Params | undefined>) {
  const { shopId, mode = LabelMode.Hot } = route.params ?? {};
  const [tags] = useState(() => openTags(String(shopId || firstShops())));
  const [settings] = useState(() => new SmartTagSettingStore());
  const [tab, setTab] = useState(() => tags.findIndex((tag) => tag.mode === mode));
  const tag = tags[tab];

  useEffect(() => {
    // The lists are complete without the line that says how they come about.
    loadInBackground(() => settings.load());
    // What was ordered isn't suggested any more.
    const renew = () => reloadAll(tags);
    EventBus.on(EventTypes.SYNC_PURCHASE_ORDER, renew);
    return () => EventBus.off(EventTypes.SYNC_PURCHASE_ORDER, renew);
  }, [settings, tags]);

  /** Under other rules the goods have other tags. */
  function reload() {
    loadInBackground(() => settings.load());
    reloadAll(tags);
  }

  const maySet = [funcSetting.setting, goods.statisticalStock].some(PermissionSvc.hasPermission);
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('smartTags')}
        navigationRightItem={maySet ? t('setting') : undefined}
        onRightClickHandler={() =>
          navigation.navigate('SmartTagSettingScreen', { onSaved: reload })
        }
      />
      <DuoContentSafeAreaView>
        <TabsView
          items={tags.map(({ mode: key, name }) => ({ key, item: { title: name } }))}
          activeItemIndex={tab}
          onTabItemClick={setTab}
        />
        {tag.mode === LabelMode.Unsalable ? (
          <UnsalableTagView key={tag.mode} store={tag} navigation={navigation} />
        ) : (
          <SmartTagView
            key={tag.mode}
            store={tag}
            rule={settings.isLoaded ? tag.ruleLabel(settings.rule) : ''}
            navigation={navigation}
          />
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});
