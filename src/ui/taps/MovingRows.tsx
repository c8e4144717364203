import {
  type ComponentRef,
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { View, type ViewProps } from 'react-native';
import { letTestsWait } from '../../platform/device/touch';
import { REACTION_MS } from './reaction';
import type { Presses } from './useTap';

type Button = RefObject<Presses>;

/** So much later than it is told, a row is seen elsewhere. */
const FRAME_MS = 16;
/** Enough for the time of a touch and the moment before it. */
const KEPT_ORDERS = 20;

/** In which order the rows of a list have stood lately, and what a tap on each does. */
class RowOrders {
  private orders: { since: number; ids: readonly string[] }[] = [];
  private readonly buttons = new Map<string, Button>();

  /** Yields whether one stands elsewhere than before. */
  add(ids: readonly string[], stayInPlace: boolean): boolean {
    const former = stayInPlace ? [] : this.orders.slice(1 - KEPT_ORDERS);
    this.orders = [...former, { since: performance.now(), ids }];
    return !!former.length && ids.some((id, place) => id !== former.at(-1)!.ids[place]);
  }

  readonly forget = (): void => {
    this.orders = [];
  };

  keep(id: string, button: Button): () => void {
    this.buttons.set(id, button);
    return () => {
      if (this.buttons.get(id) === button) {
        this.buttons.delete(id);
      }
    };
  }

  /** The button of the row that the user has seen where this one was touched, if it is still there. */
  findMeant(id: string, button: Button, touchBegan: number): Button | undefined {
    const place = this.at(touchBegan).indexOf(id);
    const meant = place < 0 ? id : this.at(touchBegan - REACTION_MS - FRAME_MS)[place];
    return meant === id ? button : this.buttons.get(meant ?? '');
  }

  private at(time: number): readonly string[] {
    return (this.orders.findLast(({ since }) => since <= time) ?? this.orders[0])?.ids ?? [];
  }
}

const OrdersContext = createContext(new RowOrders());

interface MovingRowsProps extends ViewProps {
  /** Of the rows, as they stand. Those that can't be on screen may be left out. */
  ids: readonly string[];
  /** The rows on screen stay where they are, whatever comes above them. */
  stayInPlace?: boolean;
}

/** Stands around a list whose rows move by themselves: a tap goes to the row that the user has seen there. */
export function MovingRows({ ids, stayInPlace = false, ...view }: MovingRowsProps) {
  const [orders] = useState(() => new RowOrders());
  const area = useRef<ComponentRef<typeof View>>(null);
  useLayoutEffect(() => {
    if (orders.add(ids, stayInPlace)) {
      letTestsWait(area.current, REACTION_MS + FRAME_MS);
    }
  }, [orders, ids, stayInPlace]);
  // What moves while the screen is covered doesn't move under the finger.
  useLayoutEffect(() => orders.forget, [orders]);
  return (
    <OrdersContext value={orders}>
      <View ref={area} {...view} />
    </OrdersContext>
  );
}

/** Where a button stands, if it stands in a `MovingRow`. */
export const RowContext = createContext<{ orders: RowOrders; id: string } | undefined>(undefined);

/** A row of `MovingRows`, in which one thing can be pressed. */
export function MovingRow({ id, children }: { id: string; children: ReactNode }) {
  const orders = useContext(OrdersContext);
  return <RowContext value={useMemo(() => ({ orders, id }), [orders, id])}>{children}</RowContext>;
}
