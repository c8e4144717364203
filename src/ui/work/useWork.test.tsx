/*
 * Follows one button through two pieces of work: first it stays and has to show the work itself,
 * then it goes and `WorkLine` takes over. The handler's promise is pending until the test calls
 * `end`, and fake timers decide on which side of the 100 ms delay a check falls.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Platform, View } from 'react-native';
import { draw } from '../../testing/draw';
import { PlatformTouchable } from '../buttons/PlatformTouchable';
import { WorkLine } from './WorkLine';

const spend = (milliseconds: number) => act(() => jest.advanceTimersByTimeAsync(milliseconds));

test.each(['ios', 'android'] as const)(
  '%s: a press that yields a promise is at work until that settles',
  async (system) => {
    jest.useFakeTimers();
    jest.replaceProperty(Platform, 'OS', system);
    jest.spyOn(Platform, 'Version', 'get').mockReturnValue(35);
    let end = () => {};
    const onPress = jest.fn(() => new Promise<void>((resolve) => (end = resolve)));
    const button = (
      <PlatformTouchable accessibilityLabel="Assign" onPress={onPress}>
        <View />
      </PlatformTouchable>
    );
    await draw(
      <>
        {button}
        <WorkLine />
      </>,
    );
    const press = () => fireEvent.press(screen.getByLabelText('Assign'));
    const isBusy = () => !!screen.getByLabelText('Assign').props.accessibilityState?.busy;
    const isLineShown = () => JSON.stringify(screen.toJSON()).includes('progressbar');

    await press();
    await press();
    expect(onPress).toHaveBeenCalledTimes(1);
    // No time has passed yet, so there is no sign; after 150 ms the delay is over.
    expect(isBusy()).toBe(false);
    await spend(150);
    expect(isBusy()).toBe(true);
    end();
    await spend(300);
    expect(isBusy()).toBe(false);

    // The work goes on after its control has gone.
    await press();
    // Unmounting the button hands its pending promise to `showWork`, whose delay begins anew, so
    // another 150 ms have to pass.
    await screen.rerender(<WorkLine />);
    await spend(150);
    expect(isLineShown()).toBe(true);
    end();
    await spend(0);
    expect(isLineShown()).toBe(false);
  },
);
