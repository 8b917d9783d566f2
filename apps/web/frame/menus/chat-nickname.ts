import { localStore } from "../../page/index.ts";

const STORAGE_KEY = "sievelab-nickname";

/** In UTF-16 code units; chat servers refuse longer names. */
const MAX_LENGTH = 16;

const animals = `
  adelie hound civet ainu akbash akita ant fox hare wolf mist avocet baboon camel badger barb bat
  beagle bear collie beaver beetle bichon bird birman bison bobcat bombay bongo bonobo booby
  boykin budgie fish caiman lizard canaan cat cesky fousek coati coral cougar cow coyote crab
  crane cuscus frog deer bracke dhole dingo discus dodo dog dogo donkey drever duck dugong dunker
  dusky eagle mau emu falcon fennec ferret spitz fly fossa gar gecko gerbil gibbon goat oriole
  goose gopher grouse guppy shark heron horse human hyena ibis iguana impala indri insect setter
  jackal jaguar kakapo kiwi koala kudu lemur liger lion llama owl lynx macaw magpie mayfly mole
  molly monkey moose eel moray moth mouse mule newt numbat ocelot okapi olm otter oyster parrot
  pig pika pike poodle possum prawn puffin pug puma pygmy quail quokka quoll rabbit rat robin
  saola seal serval sheep shrimp skunk sloth snail snake somali sponge squid stoat swan tang tapir
  tetra tiger toucan turkey uakari uguisu walrus wasp weasel wombat wrasse yak yorkie zebra zebu
  zonkey zorse
`
  .trim()
  .split(/\s+/);

function isNickname(value: unknown): value is string {
  return typeof value === "string" && value.length <= MAX_LENGTH && !value.includes("...");
}

/** The name that the user has in the chat, the same each time; the first one is drawn by lot. */
export function getChatNickname(): string {
  const stored = localStore.get(STORAGE_KEY);
  if (isNickname(stored)) return stored;
  const animal = animals[Math.floor(Math.random() * animals.length)];
  // The chat puts a digit in the place of the question mark.
  const nickname = `svlab-${animal}-?`;
  localStore.save(STORAGE_KEY, nickname);
  return nickname;
}
