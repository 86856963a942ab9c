import { useEffect, useRef, useState } from 'react';
import { ShopPackService } from '../../registry/contracts/ShopPackService';
import { service } from '../../registry/services';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { FitText } from '../../ui/frame/FitText';
import { LongText } from '../../ui/frame/LongText';
import { type FramePlayer, FrameSequence } from '../../ui/pictures/FrameSequence';
import { picture } from '../../ui/pictures/picture';
import { pluralize } from '../../ui/text';
import { CoinPriceButton } from '../CoinPriceButton';
import styles from './ColorSheet.module.css';

function ColorNameTitle({ name, recommended }: { name: string; recommended: boolean }) {
  return (
    <h2 className={styles.name}>
      <LongText>{name}</LongText>
      {recommended && <span className={styles.tag}>RECOMMENDED</span>}
    </h2>
  );
}

interface OwnedColorInfoPanelProps {
  readonly name: string;
  readonly headline: string;
  readonly sentence: string;
  readonly recommended: boolean;
}

export function OwnedColorInfoPanel({ name, headline, sentence, recommended }: OwnedColorInfoPanelProps) {
  return (
    <>
      <ColorNameTitle name={name} recommended={recommended} />
      <div className={styles.facts}>
        <img src={picture('pencil_graphic')} alt="" />
        <strong>{headline}</strong>
        <span>{sentence}</span>
      </div>
    </>
  );
}

const choices = [1, 3, 10];

interface RecommendedColorBuyPanelProps {
  readonly color: number;
  readonly onBuy: (drawings: number) => void;
}

export function RecommendedColorBuyPanel({ color, onBuy }: RecommendedColorBuyPanelProps) {
  const shop = service(ShopPackService);
  const { name } = shop.colorInfo(color);
  const [drawings, setDrawings] = useState(1);
  return (
    <>
      <ColorNameTitle name={name} recommended />
      <div className={styles.chips}>
        {choices.map((choice) => (
          <SoundButton
            key={choice}
            className={styles.chip}
            pressed={choice === drawings}
            onTap={() => setDrawings(choice)}
          >
            <b>{choice}</b>
            <FitText>{pluralize('Drawing', choice)}</FitText>
          </SoundButton>
        ))}
      </div>
      <CoinPriceButton
        large
        price={shop.colorPrice(color, drawings)}
        what={name}
        onTap={() => onBuy(drawings)}
      />
    </>
  );
}

export function InkCelebration({ name, drawings }: { name: string; drawings: number }) {
  const splash = useRef<FramePlayer>(null);
  const [isOver, setOver] = useState(false);
  useEffect(() => {
    let here = true;
    void splash.current?.play().then(() => here && setOver(true));
    return () => {
      here = false;
    };
  }, []);
  return (
    <>
      <ColorNameTitle name={name} recommended />
      <div className={styles.facts}>
        <img className={styles.tick} src={picture('tick_frame_18')} alt="" />
        <strong>Color Added!</strong>
        <span>
          You can use this color for {drawings} {pluralize('drawing', drawings)}
        </span>
      </div>
      <div className={styles.splash} data-over={isOver || undefined}>
        <FrameSequence ref={splash} name="ink_celebration_" duration={1000} />
      </div>
    </>
  );
}
