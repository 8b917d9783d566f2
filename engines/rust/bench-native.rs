//! The native side of the benchmark. Arguments: pattern, text, how often the text is repeated, rounds.
//! Prints the number of matches and the milliseconds of the quickest round.
use std::{env, time::Instant};

fn main() {
    let arguments: Vec<String> = env::args().skip(1).collect();
    let [pattern, text, repeat, rounds] = &arguments[..] else {
        panic!("four arguments are wanted")
    };
    let regex = regex::Regex::new(pattern).unwrap();
    let text = text.repeat(repeat.parse().unwrap());
    let mut matches = 0;
    let mut best = f64::MAX;
    for _ in 0..rounds.parse().unwrap() {
        let start = Instant::now();
        matches = 0;
        // Not `count`, which would not look for the groups.
        for captures in regex.captures_iter(&text) {
            matches += captures.get(0).map_or(0, |_| 1);
        }
        best = best.min(start.elapsed().as_secs_f64() * 1e3);
    }
    println!("{matches} {best:.4}");
}
