import { makeAutoObservable, observableRef } from 'mobx';
import { BillSubType } from '../../bill/BillSubType';
import { BillType } from '../../bill/BillType';
import { OPEN_ORDERS } from '../../bill/history/orderRecords/orderStates';
import { ChainTransfersHistoryStore } from '../../bill/history/transfers/ChainTransfersHistoryStore';
import {
  MoveGoodsHistoryStore,
  MoveGoodsTypes,
} from '../../bill/history/transfers/MoveGoodsHistoryStore';
import { TransfersTypes } from '../../bill/history/transfers/TransfersTypes';
import type { IconName } from '../../components/icons/IconFontSet';
import type { ListBaseStore } from '../../components/list/ListBaseStore';
import { type Gradient, GradientColors } from '../../components/theme/ThemeKit';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';
import { EventName } from '../../core/usage/EventName';
import { track } from '../../core/usage/track';
import { usageName } from '../../core/usage/usageName';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { isRefusal } from '../../net/isRefusal';
import { operation } from '../../net/operation';
import { PlanState } from '../../stock/check/checkPlans';
import { mayEnd, type TodoKey } from './todoRights';

interface Todo {
  itemCnt: number;
  /** The days of the bills that wait. */
  proDateGte?: string;
  proDateLte?: string;
}

type TodoData = Record<string, Todo | undefined>;

interface TodoKind {
  /** How the server calls it. */
  kind: TodoKey;
  title: TextKey;
  route: string;
  params: (todo: Todo) => object | undefined;
  /** Begins with those that wait: some servers count them only there. */
  list?: () => ListBaseStore;
}

interface TodoGroup {
  key: string;
  title: TextKey;
  iconName: IconName;
  iconBackgroundColor: Gradient;
  kinds: TodoKind[];
  isShown?: () => boolean;
}

/** Opens a list of saved bills with just those that wait. */
const history =
  (billType: BillType, tabKey: BillSubType, filter: object): TodoKind['params'] =>
  ({ proDateGte: start, proDateLte: end }) => ({
    billType,
    tabKey,
    filter,
    date: { start, end },
    shopId: stores.commonStore.shopId,
  });

/** They failed, or a till has given them up. */
const unpaid = { onlinePayFlagIn: '-1,0' };

const groups: TodoGroup[] = [
  {
    key: 'bill',
    title: 'bills',
    iconName: 'daiban-danju',
    iconBackgroundColor: GradientColors.purple,
    kinds: [
      {
        kind: 'salesOrderBill',
        title: 'saleOrderTitle',
        route: 'BillHistoryScreen',
        params: history(BillType.SALE, BillSubType.SALE_ORDER, { doneFlagIn: OPEN_ORDERS }),
      },
      {
        kind: 'purOrderBill',
        title: 'purchaseOrderTitle',
        route: 'BillHistoryScreen',
        params: history(BillType.PURCHASE, BillSubType.PURCHASE_ORDER, { doneFlag: OPEN_ORDERS }),
      },
      {
        kind: 'checkBill',
        title: 'checkPlans',
        route: 'GoodsIndexScreen',
        params: () => ({
          initTabMode: 'CheckPlanFragment',
          filter: { planState: PlanState.open },
        }),
      },
      {
        kind: 'moveBill',
        title: 'transfersInStock',
        route: 'GoodsIndexScreen',
        params: ({ proDateGte: start, proDateLte: end }) => ({
          initTabMode: 'TransfersTabScreen',
          isIncoming: true,
          date: { start, end },
          filter: { status: '1' },
        }),
      },
      {
        kind: 'askBill',
        title: 'receivedRequisitions',
        route: 'GoodsIndexScreen',
        params: () => ({ initTabMode: 'ApplyGoodsIndexScreen', isIncoming: true }),
      },
      {
        kind: 'linkDistBill',
        title: 'Receive upstream distribution',
        route: 'ChainGoodsStockInScreen',
        params: () => ({ isWr: true }),
      },
      {
        kind: 'chainMoveBill',
        title: 'chainTransfer',
        route: 'ChainTransfersTabScreen',
        params: () => ({ topModeIndex: 0, isIncoming: true }),
        list: () => new ChainTransfersHistoryStore(TransfersTypes.IN),
      },
      {
        kind: 'chainMoveAskBill',
        title: 'demandedTransfers',
        route: 'ChainTransfersTabScreen',
        params: () => ({ topModeIndex: 1, isIncoming: true }),
        list: () => new MoveGoodsHistoryStore(MoveGoodsTypes.TRANSFER),
      },
    ],
  },
  {
    key: 'pendBill',
    title: '挂单',
    iconName: 'daiban-guadan',
    iconBackgroundColor: GradientColors.green,
    kinds: [
      {
        kind: 'salesPendBill',
        title: '销售挂单',
        route: 'BillPendingScreen',
        params: () => ({ billType: BillType.SALE }),
      },
      {
        kind: 'purPendBill',
        title: '采购挂单',
        route: 'BillPendingScreen',
        params: () => ({ billType: BillType.PURCHASE }),
      },
    ],
  },
  {
    key: 'chain',
    title: '连锁',
    iconName: 'daiban-liansuo',
    iconBackgroundColor: GradientColors.pink,
    isShown: () => stores.commonStore.tenantParams.enable_chain === '1',
    kinds: [
      {
        kind: 'purDistBill',
        title: '铺货待入库',
        route: 'ChainGoodsStockInScreen',
        params: () => undefined,
      },
    ],
  },
  {
    key: 'scanPay',
    title: 'scanPayTodo',
    iconName: 'kuaijiegongneng-saomaruku',
    iconBackgroundColor: GradientColors.blue,
    kinds: [
      {
        kind: 'salesPayFailureBill',
        title: 'failedSalePayments',
        route: 'BillHistoryScreen',
        params: history(BillType.SALE, BillSubType.SALE, unpaid),
      },
      {
        kind: 'rechargePayFailureBill',
        title: 'failedRechargePayments',
        route: 'BillHistoryScreen',
        params: history(BillType.SALE, BillSubType.RECHARGE_BILL, unpaid),
      },
    ],
  },
];

const loadTodos = operation<TodoData>('vx-rofa-todo-list');

async function countEach(): Promise<TodoData> {
  const { data } = await loadTodos();
  const counted = groups
    .flatMap(({ kinds }) => kinds)
    .map(async ({ kind, list }) => {
      if (!list || data?.[kind] || !mayEnd(kind, PermissionSvc.hasPermission)) return [];
      const store = list();
      // A shop without a chain has no such list, and all else to do.
      await store.reload().catch((error) => {
        if (!isRefusal(error)) throw error;
      });
      return [[kind, { itemCnt: store.total }]];
    });
  return { ...data, ...Object.fromEntries((await Promise.all(counted)).flat()) };
}

/** What waits to be finished, and where that is done. */
export class TodoStore {
  todoData: TodoData = {};
  private readonly loads = new NewestRequest();

  constructor(private readonly navigation: ScreenProps['navigation']) {
    makeAutoObservable<TodoStore, 'loads' | 'navigation'>(this, {
      todoData: observableRef,
      loads: false,
      navigation: false,
    });
  }

  refresh() {
    return this.loads.apply(countEach(), (data) => {
      this.todoData = data;
    });
  }

  /** Goes straight to what waits of one kind, or to all that does if it was finished meanwhile. */
  async open(title: TextKey) {
    await this.refresh();
    const todos = this.todoList.flatMap(({ data }) => data);
    const todo = todos.find((one) => one.title === title);
    if (todo) todo.action();
    else this.navigation.navigate('TodoListScreen');
  }

  get todoList() {
    return groups
      .filter(({ isShown }) => isShown?.() ?? true)
      .map(({ kinds, isShown: _isShown, ...group }) => ({
        ...group,
        data: kinds.flatMap((kind) => this.itemOf(kind)),
      }))
      .filter(({ data }) => data.length);
  }

  private itemOf({ kind, title, route, params }: TodoKind) {
    const todo = this.todoData[kind];
    if (!todo?.itemCnt || !mayEnd(kind, PermissionSvc.hasPermission)) return [];
    const action = () => {
      track(EventName.UA_TODO_LIST, { step: `去完成-${usageName(title)}` });
      this.navigation.navigate(route, params(todo));
    };
    return [{ title, count: todo.itemCnt, action }];
  }
}
