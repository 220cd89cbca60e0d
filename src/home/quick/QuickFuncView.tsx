import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { getDuoQuickFuncDisabledReason } from '../../duo/DuoContextDraft';
import { ownedNavigation } from '../../duo/ownedNavigation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { createItemHandler } from './createItemHandler';
import { QuickFuncGrid, QuickFuncTile } from './QuickFuncTile';
import type { QuickFuncItem } from './quickFuncItems';

interface Props {
  navigation: ScreenProps['navigation'];
  items: QuickFuncItem[];
  /** Closes the menu that the functions stand in. */
  dismissHandler?: () => Promise<void>;
  /** A tile in front of them. */
  first?: ReactNode;
  /** Further tiles. */
  children?: ReactNode;
}

/** Functions as tiles, which run at once. */
export const QuickFuncView = observer(function QuickFuncView(props: Props) {
  const { navigation, items, dismissHandler, first, children } = props;
  const closeMenu = async () => dismissHandler?.();

  async function run(id: number) {
    const refusal = getDuoQuickFuncDisabledReason();
    if (refusal) {
      Toast.show(refusal);
      return;
    }
    // Several functions wait for an answer or a choice before they open their page.
    const itemHandler = createItemHandler({ navigation: ownedNavigation(navigation), closeMenu });
    try {
      const running = itemHandler[id]?.();
      closeMenu();
      await running;
    } catch (error) {
      showError(error);
    }
  }

  return (
    <QuickFuncGrid>
      {first}
      {items.map(({ id, text, iconName, iconBackgroundColor }) => (
        <QuickFuncTile
          key={id}
          text={text}
          iconName={iconName}
          iconBackgroundColor={iconBackgroundColor}
          onPress={() => run(id)}
        />
      ))}
      {children}
    </QuickFuncGrid>
  );
});
