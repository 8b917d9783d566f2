/*
 * Desktops start programs by a double click; scripts they show in an editor, or ask what to do. So the
 * script that starts a package stands in a program, the smallest that can be: it has `sh` run the script.
 */

/** The instructions that replace this program by `/bin/sh -c SCRIPT`, followed by its own arguments. */
const processors: Partial<Record<NodeJS.Architecture, { machine: number; code: string }>> = {
  x64: {
    machine: 62,
    code: `
      48 8b 04 24           mov   rax, [rsp]               the number of arguments
      48 8d 54 c4 10        lea   rdx, [rsp + rax*8 + 16]  the environment behind them
      48 8d 05 35 00 00 00  lea   rax, [rip + script]
      48 89 04 24           mov   [rsp], rax               in front of them
      48 8d 05 27 00 00 00  lea   rax, [rip + option]
      50                    push  rax
      48 8d 3d 17 00 00 00  lea   rdi, [rip + shell]
      57                    push  rdi
      48 89 e6              mov   rsi, rsp
      b8 3b 00 00 00        mov   eax, 59                  execve
      0f 05                 syscall
      bf 7f 00 00 00        mov   edi, 127
      b8 3c 00 00 00        mov   eax, 60                  exit
      0f 05                 syscall`,
  },
  arm64: {
    machine: 183,
    code: `
      e3 03 40 f9  ldr  x3, [sp]
      e2 6f 23 8b  add  x2, sp, x3, lsl 3
      42 40 00 91  add  x2, x2, 16
      a3 01 00 70  adr  x3, script
      e3 03 00 f9  str  x3, [sp]
      63 01 00 10  adr  x3, option
      00 01 00 10  adr  x0, shell
      e0 0f bf a9  stp  x0, x3, [sp, -16]!
      e1 03 00 91  mov  x1, sp
      a8 1b 80 d2  mov  x8, 221
      01 00 00 d4  svc  0
      e0 0f 80 d2  mov  x0, 127
      a8 0b 80 d2  mov  x8, 93
      01 00 00 d4  svc  0`,
  },
};

/** Where the program lies in memory; any free place would do. */
const ADDRESS = 0x400000n;

/** Makes a program for Linux, in the format ELF, that runs a script; for this kind of processor. */
export function makeStarter(script: string): Buffer {
  const processor = processors[process.arch];
  if (!processor) throw new Error(`No package can be made for processors such as ${process.arch}.`);
  const code = processor.code
    .trim()
    .split(/\n */)
    .map((line) => line.replace(/ {2}.*/, ""));
  const head = Buffer.alloc(120);
  const program = Buffer.concat([
    head,
    Buffer.from(code.join("").replaceAll(" ", ""), "hex"),
    Buffer.from(`/bin/sh\0-c\0${script}\0`),
  ]);
  const size = BigInt(program.length);

  // The file: 64 bits, little-endian, a program that begins behind this head.
  program.write("\x7fELF\x02\x01\x01", "latin1");
  program.writeUInt16LE(2, 16);
  program.writeUInt16LE(processor.machine, 18);
  program.writeUInt32LE(1, 20);
  program.writeBigUInt64LE(ADDRESS + BigInt(head.length), 24);
  // Its one segment, described from byte 64 on in 56 bytes.
  program.writeBigUInt64LE(64n, 32);
  program.writeUInt16LE(64, 52);
  program.writeUInt16LE(56, 54);
  program.writeUInt16LE(1, 56);
  // It is loaded as it lies in the file, to be read and run.
  program.writeUInt32LE(1, 64);
  program.writeUInt32LE(5, 68);
  program.writeBigUInt64LE(ADDRESS, 80);
  program.writeBigUInt64LE(size, 96);
  program.writeBigUInt64LE(size, 104);
  program.writeBigUInt64LE(0x10000n, 112);
  return program;
}
