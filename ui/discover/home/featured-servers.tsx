/*
 * Renders a row of four server cards from constants, without any request. Two sets of texts are
 * combined with picture numbers into samples at module load, and each sample is spread into a card
 * as its props.
 */
import { Picture } from '../../kit/display/picture.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { OnlineCount } from '../cards/online-count.tsx';

const DELTA = {
  gameName: '三角洲行动-官方开黑社区',
  description: '三角洲官方开黑社区 | 寻找车队，欢乐开黑，随时组队！',
  gameTag: '三角洲行动',
};
const LEAGUE = {
  gameName: '英雄联盟-官方开黑社区',
  description: '英雄联盟官方开黑社区 | 寻找车队，欢乐开黑，随时组队！',
  gameTag: '英雄联盟',
};

/**
 * Each number completes a file name: sample(DELTA, 3, 4) gets imgRectangle240648003.webp and
 * imgRectangle240648004.webp. Icon and online count are the same for all samples.
 */
const sample = (texts: typeof DELTA, ...pictures: number[]) => ({
  ...texts,
  gameIcon: '/images/home/imgImage8.png',
  onlineCount: '1.2w',
  backgroundImages: pictures.map((number) => `/images/home/imgRectangle24064800${number}.webp`),
});

/** The service has no data for this section, so it shows built-in samples that link to nothing. */
const FEATURED_SERVER_SAMPLES = [sample(DELTA, 3, 4), sample(DELTA, 3, 5), sample(LEAGUE, 3, 7), sample(DELTA, 4, 6)];

/**
 * The cards are keyed by both picture paths joined, since texts and first pictures repeat: three
 * samples begin with picture 3. A new sample needs a pair of its own.
 */
export function FeaturedServers() {
  return (
    <section aria-label="精选服务器" className="mt-3">
      <h3 className="flex h-13 items-center text-title font-semibold">精选服务器</h3>
      <div className="grid grid-cols-4 gap-3">
        {FEATURED_SERVER_SAMPLES.map((server) => (
          <FeaturedGuildCard key={server.backgroundImages.join()} {...server} />
        ))}
      </div>
    </section>
  );
}

/**
 * Only the first picture is displayed. The second serves just to tell the keys apart.
 */
function FeaturedGuildCard(server: ReturnType<typeof sample>) {
  return (
    <article className="flex cursor-pointer flex-col overflow-hidden rounded-m bg-raised text-center">
      <Picture src={server.backgroundImages[0]} className="h-35.5 w-full object-cover" />
      <Picture
        src={server.gameIcon}
        className="mx-auto -mt-[27.5px] size-[55px] rounded-full bg-white object-cover p-0.75"
      />
      <h4 className="mt-2 truncate px-3 font-semibold">{server.gameName}</h4>
      <p className="mt-1 line-clamp-2 px-4 text-hint text-faint">{server.description}</p>
      <footer className="mt-auto flex items-center justify-between p-3 pt-4 text-muted">
        <OnlineCount count={server.onlineCount} />
        <Tag tone="quiet">{server.gameTag}</Tag>
      </footer>
    </article>
  );
}
